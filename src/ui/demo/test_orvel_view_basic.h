#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

// Three coloured bands. After half a second the middle one is removed; half a second later the last one is restyled.
class TestOrvelViewBasic : public OrvelView {
public:
    static TestOrvelViewBasic& Create(OrvelCanvas& canvas);

private:
    Task ChangeCR();

    OrvelWidget *_middle = nullptr, *_bottomLabel = nullptr;
};

}
