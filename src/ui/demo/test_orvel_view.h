#pragma once

#include "ui/demo/test_orvel_styles.h"
#include "ui/orvel_view.h"

namespace tidewake {

enum class OrvelTestType { Align, Layout, Scrollers, Meters, Sprites, DynamicGrids, Spacing };

// The menu: a button for each demo. It hides while one lies on it.
class TestOrvelView : public OrvelView {
public:
    static TestOrvelView& Create(OrvelCanvas& canvas, std::function<void(OrvelTestType)> onButtonClicked);
    void OnFocus() override;
    void OnBlur() override;
};

}
