#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

// Three bands, of which the middle one goes and the last one changes its look.
class TestOrvelViewBasic : public OrvelView {
public:
    static TestOrvelViewBasic& Create(OrvelCanvas& canvas);

private:
    Task ChangeCR();

    OrvelWidget *_middle = nullptr, *_bottomLabel = nullptr;
};

}
