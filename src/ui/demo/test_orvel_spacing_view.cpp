#include "ui/demo/test_orvel_spacing_view.h"

#include "common/enum_util.h"
#include "common/text_format.h"
#include "ui/demo/test_orvel_styles.h"
#include "ui/orvel_button.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

static OrvelSpacer& CreatePanel(Color color) {
    auto& panel = OrvelSpacer::Create(TestOrvelStyles::LayoutBackground(color));
    panel.SetPadding(Fixed(0));
    return panel;
}

TestOrvelSpacingView& TestOrvelSpacingView::Create(OrvelCanvas& canvas) {
    auto& view = OrvelView::Create<TestOrvelSpacingView>(canvas);
    auto& frame = CreatePanel(TestOrvelStyles::Red);
    view._widget = &frame.Add(CreatePanel(TestOrvelStyles::Blue));
    view._widget->Add(CreatePanel(TestOrvelStyles::Yellow));
    view.AddLabels(*view._widget, view._padding, 1.5f); // on the blue border, which is the padding
    view.AddLabels(frame, view._margin, 0);             // on the red border, which is the margin
    view.Add(Column(frame, Row(view.CreateColumn("Padding", view._padding), view.CreateColumn("Margin", view._margin))
                               .SetSize(Fixed(12))));
    view.Change(view._padding);
    view.Change(view._margin);
    return view;
}

void TestOrvelSpacingView::AddLabels(OrvelWidget& parent, Spacing& spacing, float outward) {
    for (auto& label : spacing.Labels) label = &OrvelLabel::Create("");
    auto [top, bottom, left, right] = spacing.Labels;
    top->SetAlignment(OrvelAlign::Top);
    bottom->SetAlignment(OrvelAlign::Bottom);
    left->SetSize(Fixed(2.5f)).Object().SetRotation(90);
    right->SetSize(Fixed(2.5f)).Object().SetRotation(-90);
    parent.Add(OrvelPivot::Create({0, outward, -1})).Add(*top);
    parent.Add(OrvelPivot::Create({0, -outward, -1})).Add(*bottom);
    parent.Add(OrvelPivot::Create({-outward, 0, -1})).Add(Row(*left, OrvelSpacer::Create()));
    parent.Add(OrvelPivot::Create({outward, 0, -1})).Add(Row(OrvelSpacer::Create(), *right));
}

OrvelWidget& TestOrvelSpacingView::CreateColumn(const char* caption, Spacing& spacing) {
    auto& column = Column(OrvelLabel::Create(caption));
    for (size_t side = 0; side < 4; ++side) column.Add(CreateSelector(side, spacing));
    return column;
}

OrvelWidget& TestOrvelSpacingView::CreateSelector(size_t side, Spacing& spacing) {
    static constexpr const char* SIDES[] = {"Top", "Bottom", "Left", "Right"};
    auto& toggle = OrvelButton::Create("Fixed");
    toggle.AddCallback([this, &spacing, side, &toggle] { ToggleType(spacing, side, toggle); });
    auto step = [&](const char* sign, float direction) -> OrvelWidget& {
        return OrvelButton::Create(TestOrvelStyles::Get().SquareButton, sign)
            .AddCallback([this, &spacing, side, direction] { Increment(spacing, side, direction); })
            .SetConstraint(OrvelConstraint::Square);
    };
    return Row(toggle, step("-", -1), OrvelLabel::Create(SIDES[side]), step("+", 1));
}

void TestOrvelSpacingView::ToggleType(Spacing& spacing, size_t side, OrvelButton& toggle) {
    bool wasFixed = spacing.Types[side] == OrvelSizeType::Fixed;
    spacing.Types[side] = wasFixed ? OrvelSizeType::Fluid : OrvelSizeType::Fixed;
    spacing.Values[side] = wasFixed ? 0.2f : 2;
    toggle.SetText(std::string(EnumUtil::Name(spacing.Types[side])));
    Change(spacing);
}

void TestOrvelSpacingView::Increment(Spacing& spacing, size_t side, float direction) {
    bool isFixed = spacing.Types[side] == OrvelSizeType::Fixed;
    spacing.Values[side] += direction * (isFixed ? FIX_INCREMENT : FLUID_INCREMENT);
    Change(spacing);
}

void TestOrvelSpacingView::Change(Spacing& spacing) {
    std::array<SizeRef, 4> sides;
    for (size_t i = 0; i < 4; ++i) {
        // Validate clamps a Fluid side to the range from 0 to 1, and logs a warning.
        sides[i] = OrvelSpacingInfo::Validate(std::make_shared<OrvelSize>(spacing.Types[i], spacing.Values[i]));
        float value = spacing.Values[i] = sides[i]->Value();
        spacing.Labels[i]->SetText(sides[i]->IsFixed() ? FormatText("{0:0.0}f", {value})
                                                       : FormatText("{0}%", {std::round(value * 100)}));
    }
    OrvelSpacingInfo info(sides[0], sides[1], sides[2], sides[3]);
    if (&spacing == &_padding)
        _widget->SetPadding(info);
    else
        _widget->SetMargin(info);
}

}
