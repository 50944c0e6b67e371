#pragma once

#include "ui/orvel_label.h"
#include "ui/orvel_view.h"

namespace tidewake {

class OrvelButton;

// Shows the padding and the margin of one widget. For each side, buttons change the size and
// switch between Fixed and Fluid.
class TestOrvelSpacingView : public OrvelView {
public:
    static constexpr float FIX_INCREMENT = 0.1f;    // layout units
    static constexpr float FLUID_INCREMENT = 0.01f; // fraction of the zone's width or height

    static TestOrvelSpacingView& Create(OrvelCanvas& canvas);

private:
    // The four sides of a padding or margin. Each array has the order top, bottom, left, right.
    struct Spacing {
        std::array<float, 4> Values{2, 2, 2, 2};
        std::array<OrvelSizeType, 4> Types{OrvelSizeType::Fixed, OrvelSizeType::Fixed, OrvelSizeType::Fixed,
                                           OrvelSizeType::Fixed};
        std::array<OrvelLabel*, 4> Labels{};
    };

    // Adds a label at each side of the parent, moved outwards by this many world units.
    void AddLabels(OrvelWidget& parent, Spacing& spacing, float outward);
    OrvelWidget& CreateColumn(const char* caption, Spacing& spacing);
    OrvelWidget& CreateSelector(size_t side, Spacing& spacing);
    void ToggleType(Spacing& spacing, size_t side, OrvelButton& toggle);
    void Increment(Spacing& spacing, size_t side, float direction);
    void Change(Spacing& spacing); // updates the labels and the widget

    OrvelWidget* _widget = nullptr;
    Spacing _padding, _margin;
};

}
