// A row of stars, one to five. They can pop up one after another.
#pragma once

#include "model/wire_enums.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_layout.h"

namespace tidewake {

struct GameMenuEvents;

class WidgetRarity : public OrvelLayout {
public:
    // starSize is the maximum size of one star, in layout units.
    static WidgetRarity& Create(Rarity rarity, float starSize) { return Create(nullptr, rarity, starSize, false); }
    static WidgetRarity& Create(GameMenuEvents* menuEvents, Rarity rarity, float starSize, bool animated);

    void AnimateStars();
    float GetAnimationDuration() const; // seconds

protected:
    void LayoutImpl(Rect zone) override;

private:
    GameMenuEvents* _menuEvents = nullptr;
    float _starSize = 1;
    int _rarity = 0;
    bool _animated = false;
    std::vector<OrvelIcon*> _starWidgets; // one per star if animated, otherwise one picture with all stars
};

}
