#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

// A sprite, with buttons for the ways in which it can fill its area.
class TestOrvelSpriteView : public OrvelView {
public:
    static TestOrvelSpriteView& Create(OrvelCanvas& canvas);

private:
    OrvelSpriteRenderer* _sprite = nullptr;
    OrvelStretch _stretch = OrvelStretch::None;
};

}
