// A slider with an icon that shows whether the value is 0, for example for the volume.
#pragma once

#include "ui/orvel_icon.h"
#include "ui/orvel_slider.h"

namespace tidewake {

class WidgetSliderOption : public OrvelWidget {
public:
    static WidgetSliderOption& Create(const std::string& iconOnId, const std::string& iconOffId, float value);
    OrvelSlider* Slider = nullptr;

private:
    void RefreshIcons(float value);

    OrvelIcon *_iconOn = nullptr, *_iconOff = nullptr;
};

}
