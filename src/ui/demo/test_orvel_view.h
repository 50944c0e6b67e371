#pragma once

#include "ui/demo/test_orvel_styles.h"
#include "ui/orvel_view.h"

namespace tidewake {

enum class OrvelTestType { Align, Layout, Scrollers, Meters, Sprites, DynamicGrids, Spacing };

// The demo's menu, with a button for each view. It is hidden while a view is open.
class TestOrvelView : public OrvelView {
public:
    static TestOrvelView& Create(OrvelCanvas& canvas, std::function<void(OrvelTestType)> onButtonClicked);
    void OnFocus() override;
    void OnBlur() override;
};

}
