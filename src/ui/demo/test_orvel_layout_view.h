#pragma once

#include "ui/orvel_label.h"
#include "ui/orvel_view.h"

namespace tidewake {

// Shows how a row or column divides its length among three children: one with the default size, one with a Fixed and
// one with a Fluid size. Each child of the outer layout is such a layout itself.
class TestOrvelLayoutView : public OrvelView {
public:
    static TestOrvelLayoutView& Create(OrvelCanvas& canvas);

private:
    OrvelWidget& CreateLayout(const StyleRef& style, OrvelDirection dir, OrvelWidget& spacerChild,
                              OrvelWidget& fixChild, OrvelWidget& massChild);
    OrvelWidget& CreateInternalLayout();
    OrvelWidget& CreateSelector(const char* caption, std::function<void(float change)> update);
    void ChangeFixSize(float fixSize);   // in layout units; ignored if less than 5 or at least 15
    void ChangeMassSize(float massSize); // a weight; ignored if less than 1 or more than 5
    void Change(const std::vector<OrvelWidget*>& widgets, const std::string& name, float value, bool isFixed);

    std::vector<OrvelWidget*> _fixWidgets, _massWidgets;  // the widgets that the selectors resize
    OrvelDirection _direction = OrvelDirection::Vertical; // direction of the outer layout
    float _fixSize = 0, _massSize = 0;
};

}
