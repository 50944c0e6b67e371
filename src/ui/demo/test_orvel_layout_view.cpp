#include "ui/demo/test_orvel_layout_view.h"

#include "common/enum_util.h"
#include "common/text_format.h"
#include "ui/demo/test_orvel_styles.h"
#include "ui/orvel_button.h"

namespace tidewake {

using enum OrvelDirection;

static OrvelDirection Across(OrvelDirection direction) { return direction == Horizontal ? Vertical : Horizontal; }

TestOrvelLayoutView& TestOrvelLayoutView::Create(OrvelCanvas& canvas) {
    auto& view = OrvelView::Create<TestOrvelLayoutView>(canvas);
    view._direction = canvas.IsLandscape() ? Horizontal : Vertical;
    auto &first = view.CreateInternalLayout(), &second = view.CreateInternalLayout(),
         &third = view.CreateInternalLayout();
    view.Add(
        Column(view.CreateLayout(TestOrvelStyles::Get().GrayLayout, view._direction, first, second, third),
               Row(view.CreateSelector("Fix", [&view](float change) { view.ChangeFixSize(view._fixSize + change); }),
                   view.CreateSelector("Mass", [&view](float change) { view.ChangeMassSize(view._massSize + change); }))
                   .SetSize(Fixed(3))));
    view.ChangeFixSize(10);
    view.ChangeMassSize(5);
    return view;
}

OrvelWidget& TestOrvelLayoutView::CreateLayout(const StyleRef& style, OrvelDirection dir, OrvelWidget& spacerChild,
                                               OrvelWidget& fixChild, OrvelWidget& massChild) {
    _fixWidgets.push_back(&fixChild);
    _massWidgets.push_back(&massChild);
    auto& children = OrvelLayout::Create(dir);
    for (OrvelWidget* child : {&spacerChild, &fixChild, &massChild}) children.Add(*child);
    return Column(OrvelLabel::Create(std::string(EnumUtil::Name(dir))).SetSize(Fixed(3)), children).SetStyle(style);
}

OrvelWidget& TestOrvelLayoutView::CreateInternalLayout() {
    const auto& styles = TestOrvelStyles::Get();
    return CreateLayout(styles.BlackLayout, Across(_direction),
                        OrvelLabel::Create(styles.Align(OrvelAlign::Center), "1f"),
                        OrvelLabel::Create(styles.FixedLayout, ""), OrvelLabel::Create(styles.FlexibleLayout, ""));
}

OrvelWidget& TestOrvelLayoutView::CreateSelector(const char* caption, std::function<void(float change)> update) {
    auto button = [&](const char* sign, float change) -> OrvelWidget& {
        return OrvelButton::Create(TestOrvelStyles::Get().SquareButton, sign)
            .AddCallback([=] { update(change); })
            .SetConstraint(OrvelConstraint::Square);
    };
    return Row(button("-", -1), OrvelLabel::Create(caption), button("+", 1));
}

void TestOrvelLayoutView::ChangeFixSize(float fixSize) {
    if (fixSize < 5 || fixSize >= 15 || fixSize == _fixSize) return;
    _fixSize = fixSize;
    Change(_fixWidgets, "Fix", fixSize, true);
}

void TestOrvelLayoutView::ChangeMassSize(float massSize) {
    if (massSize < 1 || massSize > 5 || massSize == _massSize) return;
    _massSize = massSize;
    Change(_massWidgets, "Mass", massSize, false);
}

void TestOrvelLayoutView::Change(const std::vector<OrvelWidget*>& widgets, const std::string& name, float value,
                                 bool isFixed) {
    std::string text = name + "\n" + TextArg(value).Format("") + "f";
    for (OrvelWidget* widget : widgets) {
        widget->SetSize(isFixed ? Fixed(value) : Fluid(value));
        if (auto* label = dynamic_cast<OrvelLabel*>(widget))
            label->SetText(text);
        else if (auto* caption = dynamic_cast<OrvelLabel*>(widget->GetChilds().at(0)))
            caption->SetText(std::string(EnumUtil::Name(Across(_direction))) + " - " + text);
    }
}

}
