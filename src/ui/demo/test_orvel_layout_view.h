#pragma once

#include "ui/orvel_label.h"
#include "ui/orvel_view.h"

namespace tidewake {

// Shows how a row or column divides its length among a default, a Fixed and a Fluid child, in two nested levels.
class TestOrvelLayoutView : public OrvelView {
public:
    static TestOrvelLayoutView& Create(OrvelCanvas& canvas);

private:
    OrvelWidget& CreateLayout(const StyleRef& style, OrvelDirection dir, OrvelWidget& spacerChild,
                              OrvelWidget& fixChild, OrvelWidget& massChild);
    OrvelWidget& CreateInternalLayout();
    OrvelWidget& CreateSelector(const char* caption, std::function<void(float change)> update);
    void ChangeFixSize(float fixSize);   // layout units, from 5 to less than 15
    void ChangeMassSize(float massSize); // a weight from 1 to 5
    void Change(const std::vector<OrvelWidget*>& widgets, const std::string& name, float value, bool isFixed);

    std::vector<OrvelWidget*> _fixWidgets, _massWidgets;  // the widgets that the selectors resize
    OrvelDirection _direction = OrvelDirection::Vertical; // direction of the outer block
    float _fixSize = 0, _massSize = 0;
};

}
