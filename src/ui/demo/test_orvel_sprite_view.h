#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

// How a picture fills its area.
class TestOrvelSpriteView : public OrvelView {
public:
    static TestOrvelSpriteView& Create(OrvelCanvas& canvas);

private:
    OrvelSpriteRenderer* _sprite = nullptr;
    OrvelStretch _stretch = OrvelStretch::None;
};

}
