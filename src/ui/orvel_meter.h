// Progress bars.
#pragma once

#include "ui/orvel_layout.h"

namespace tidewake {

class OrvelMeter : public OrvelWidget {
public:
    static OrvelMeter& Create(OrvelDirection direction, float ratio);
    static OrvelMeter& Create(StyleRef style, OrvelDirection direction, float ratio);
    OrvelMeter& Setup(StyleRef style, OrvelDirection direction, float ratio);

    float Ratio() const { return _ratio; }
    void SetRatio(float ratio);                  // from 0 to 1; a full meter may look different
    void AnimateTo(float ratio, float duration); // duration in seconds of game time; fast at first
    void SetMeterPadding(Vec2 extraPadding);
    Vec2 GetMeterPadding() const { return _meterPadding; }

protected:
    void ApplyStyleImpl() override;
    void LayoutChildsImpl() override;
    virtual void OnRatioChanged(float ratio) { RefreshFill(); }

    bool _horizontal = false; // fills from the left; otherwise from the bottom

private:
    void Install(Weak<OrvelRenderer>& place, const DescriptorRef& descriptor, const char* name);
    void RefreshBase();
    void RefreshFill();
    Task AnimateCR(float ratio, float duration);

    float _ratio = 0;
    Weak<OrvelRenderer> _base, _fill;
    // In world units. _meterPadding makes the whole meter smaller than its zone. The other two make the fill smaller
    // than the base.
    Vec2 _meterPadding, _fillPadding, _fullFillPadding;
};

}
