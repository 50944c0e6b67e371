#pragma once

#include "ui/orvel_label.h"
#include "ui/orvel_view.h"

namespace tidewake {

class OrvelButton;

// The padding and the margin of one widget, each side Fixed or Fluid and adjustable.
class TestOrvelSpacingView : public OrvelView {
public:
    static constexpr float FIX_INCREMENT = 0.1f;    // layout units
    static constexpr float FLUID_INCREMENT = 0.01f; // of the zone's side

    static TestOrvelSpacingView& Create(OrvelCanvas& canvas);

private:
    // Top, bottom, left, right: all lists below have this order.
    struct Spacing {
        std::array<float, 4> Values{2, 2, 2, 2};
        std::array<OrvelSizeType, 4> Types{OrvelSizeType::Fixed, OrvelSizeType::Fixed, OrvelSizeType::Fixed,
                                           OrvelSizeType::Fixed};
        std::array<OrvelLabel*, 4> Labels{};
    };

    void AddLabels(OrvelWidget& parent, Spacing& spacing, float outward); // in world units
    OrvelWidget& CreateColumn(const char* caption, Spacing& spacing);
    OrvelWidget& CreateSelector(size_t side, Spacing& spacing);
    void ToggleType(Spacing& spacing, size_t side, OrvelButton& toggle);
    void Increment(Spacing& spacing, size_t side, float direction);
    void Change(Spacing& spacing); // shows it and gives it to the widget

    OrvelWidget* _widget = nullptr;
    Spacing _padding, _margin;
};

}
