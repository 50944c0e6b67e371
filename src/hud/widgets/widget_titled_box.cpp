#include "hud/widgets/widget_titled_box.h"

#include "hud/widgets/menu_styles.h"

namespace tidewake {

namespace {

const StyleRef ContentStyle = MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Panel)});
const StyleRef HeaderStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9DarkBrownPrefab")});
const StyleRef TitleStyle = MenuStyles::Text({.Alignment = OrvelAlign::Left});

}

WidgetTitledBox& WidgetTitledBox::Create() {
    auto& box = OrvelUtil::Create<WidgetTitledBox>(ContentStyle);
    box.TitleLayout = &OrvelSpacer::Create(HeaderStyle);
    box.TitleLabel = &box.TitleLayout->Add(OrvelLabel::Create(TitleStyle, ""));
    box.TitleLabel->SetMargin(Fixed(0.75f), Fixed(0));
    auto& content = OrvelLayout::Create(OrvelDirection::Horizontal);
    content.SetMargin(Fixed(0.5f));
    box.Add(Column(*box.TitleLayout, content));
    box.TitleLayout->SetSize(Fixed(2.5f));
    box.ContentLayout = &content;
    return box;
}

void WidgetTitledBox::AddChild(OrvelWidget& child) {
    ContentLayout ? void(ContentLayout->Add(child)) : OrvelWidget::AddChild(child);
}

}
