#pragma once

#include "ui/orvel_scroller.h"
#include "ui/orvel_view.h"

namespace tidewake {

// Two long lists, with buttons that jump or scroll to an entry, and add or remove one.
class TestOrvelScrollersView : public OrvelView {
public:
    static TestOrvelScrollersView& Create(OrvelCanvas& canvas);

private:
    OrvelWidget& NewScroller(OrvelDirection direction);
    OrvelWidget& NewEntry(int number, OrvelDirection direction);
    void AddLast();
    void RemoveFirst();
    void GoTo(int index, float duration);

    OrvelScroller *_scrollerHorizontal = nullptr, *_scrollerVertical = nullptr;
    int _cpt = 50; // number of the newest entry
};

}
