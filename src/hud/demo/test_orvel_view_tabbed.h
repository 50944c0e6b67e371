// A popup with three tabs, for trying out popups and tabs.
#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

class OrvelTabber;

class TestOrvelViewTabbed : public OrvelView {
public:
    static TestOrvelViewTabbed& Create(OrvelCanvas& canvas);
    OrvelTabber& Tabber() const { return *_tabber; }

private:
    OrvelTabber* _tabber = nullptr;
};

}
