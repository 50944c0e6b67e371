// A centred column with a maximum width, so that menus don't get too wide on a wide screen.
#pragma once

#include "ui/orvel_layout.h"

namespace tidewake {

class WidgetHorizontalSpacer : public OrvelWidget {
public:
    static WidgetHorizontalSpacer& Create(StyleRef style, float maxSize); // maxSize in layout units
    OrvelLayout& Column() const { return *_column; }

protected:
    void AddChild(OrvelWidget& child) override { _column ? void(_column->Add(child)) : OrvelWidget::AddChild(child); }
    void LayoutImpl(Rect zone) override;

private:
    OrvelLayout* _column = nullptr;
    float _maxHorizontalSize = 0;
};

}
