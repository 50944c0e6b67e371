// A slider whose icon tells whether it is down at nothing, as for the sounds.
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
