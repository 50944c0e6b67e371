#pragma once

#include "ui/orvel_grid.h"
#include "ui/orvel_view.h"

namespace tidewake {

// Dynamic grids in scrolling lists, with buttons that add and remove items.
class TestOrvelGridView : public OrvelView {
public:
    static TestOrvelGridView& Create(OrvelCanvas& canvas);

private:
    OrvelWidget& NewSection(OrvelDirection direction);
    void AddItem();
    void RemoveItem();

    std::vector<OrvelDynamicGrid*> _grids; // the horizontal grid, then the vertical grid
    int _index = 0;                        // number of the next item
};

}
