#pragma once

#include "ui/orvel_grid.h"
#include "ui/orvel_view.h"

namespace tidewake {

// Grids that grow inside lists.
class TestOrvelGridView : public OrvelView {
public:
    static TestOrvelGridView& Create(OrvelCanvas& canvas);

private:
    OrvelWidget& NewSection(OrvelDirection direction);
    void AddItem();
    void RemoveItem();

    std::vector<OrvelDynamicGrid*> _grids; // horizontal, vertical
    int _index = 0;                        // of the next item
};

}
