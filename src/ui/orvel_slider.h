// Meters that the player can set with a finger.
#pragma once

#include "ui/orvel_meter.h"

namespace tidewake {

class OrvelSlider : public OrvelMeter {
public:
    static OrvelSlider& Create(OrvelDirection direction, float ratio);
    static OrvelSlider& Create(StyleRef style, OrvelDirection direction, float ratio);

    Event<float> OnSliderRatioChanged;
    void SetThicknessPadding(float padding);
    void SetIndicatorPadding(OrvelSpacingInfo padding);
    bool HandleFinger(const FingerRef& finger) override;

protected:
    void ApplyStyleImpl() override;
    void LayoutChildsImpl() override;
    void OnRatioChanged(float ratio) override;

private:
    void LayoutIndicator();
    void PlaceIndicator();
    void ApplyTouch(const FakeTouch& touch);
    Task FollowCR(FingerRef finger);

    std::array<Weak<OrvelRenderer>, 2> _indicator; // the handle, and an icon on it
    Vec2 _indicatorSize;
    OrvelSpacingInfo _indicatorPadding;
    float _sliderThicknessPadding = 0; // how much thinner the bar is than the widget
};

}
