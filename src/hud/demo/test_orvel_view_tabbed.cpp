#include "hud/demo/test_orvel_view_tabbed.h"

#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "ui/orvel_tabber.h"

namespace tidewake {

namespace {

const StyleRef TabTextStyle = MenuStyles::Text(
    {.Font = OrvelSettings::FontVerySmallLabel, .Alignment = OrvelAlign::Bottom, .Margin = {Fixed(1), Fixed(0.1f)}});
const StyleRef TabStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const OrvelWidgetState& state) {
        data.ButtonBackgroundRendererDescriptor = data.PressedBackgroundRendererDescriptor =
            Slice9(state.IsSelected() ? OrvelSettings::Slice9TabOn : OrvelSettings::Slice9TabOff);
        data.ButtonLabelStyle = TabTextStyle;
    });

}

TestOrvelViewTabbed& TestOrvelViewTabbed::Create(OrvelCanvas& canvas) {
    auto& view = OrvelView::Create<TestOrvelViewTabbed>(canvas);
    auto& popup = view.Add(WidgetPopup::Create(canvas, "tabbed test popup", WidgetPopup::POPUP_SIZE_MEDIUM));
    view._tabber = &popup.Add(OrvelTabber::Create(TabStyle, Fixed(3.5f)));
    for (const char* id : {"alpha", "beta", "charlie"})
        view._tabber->AddTab(id, OrvelButton::Create(TabStyle, id), &OrvelLabel::Create(id));
    view._tabber->SelectTab("charlie");
    return view;
}

}
