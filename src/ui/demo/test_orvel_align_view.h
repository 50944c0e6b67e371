#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

// A label, a sprite, a nine-slice and a quad, with nine buttons that set their alignment.
class TestOrvelAlignView : public OrvelView {
public:
    static TestOrvelAlignView& Create(OrvelCanvas& canvas);

private:
    void Change(OrvelAlign alignment);

    std::array<OrvelWidget*, 4> _tested{};
    OrvelAlign _currentAlignment = OrvelAlign::Center;
};

}
