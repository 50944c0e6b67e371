#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

// A text, a picture, a nine-slice and a quad, aligned as the nine buttons say.
class TestOrvelAlignView : public OrvelView {
public:
    static TestOrvelAlignView& Create(OrvelCanvas& canvas);

private:
    void Change(OrvelAlign alignment);

    std::array<OrvelWidget*, 4> _tested{};
    OrvelAlign _currentAlignment = OrvelAlign::Center;
};

}
