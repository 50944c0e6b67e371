// A small mark in the upper right corner of a button, with a short text, that draws the player's attention to it.
#pragma once

#include "engine/motion/tween.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"

namespace tidewake {

class WidgetBadge : public OrvelWidget {
public:
    static WidgetBadge& Create(const std::string& iconName = "Icons/iconBadgePrefab");
    void SetText(std::string text) { _label->SetText(std::move(text)); } // a count, or "!"
    void SetIconMargin(SizeRef size) { _icon->SetMargin(std::move(size)); }
    void Animate(bool animate); // if true, the badge keeps bouncing

protected:
    void LayoutChildsImpl() override;
    void OnDestroy() override { _bounceAnim.Kill(); }

private:
    void UpdateAnim();

    OrvelIcon* _icon = nullptr;
    OrvelLabel* _label = nullptr;
    TweenSequence _bounceAnim;
    Vec3 _iconDefaultPosition;
    bool _isAnimated = false, _bounces = false, _isLaidOut = false;
};

}
