#include "hud/widgets/widget_badge_news.h"

#include "ui/orvel_layout.h"
#include "ui/orvel_settings.h"

namespace tidewake {

WidgetBadgeNews& WidgetBadgeNews::Create(std::function<std::string()> news) {
    auto& widget = OrvelUtil::Create<WidgetBadgeNews>(OrvelSettings::DefaultStyle());
    widget._news = std::move(news);
    widget._badge = &widget.Add(WidgetBadge::Create());
    widget.UpdateVisibility();
    return widget;
}

void WidgetBadgeNews::UpdateVisibility() {
    std::string text = _news();
    SetVisible(!text.empty());
    if (!text.empty()) _badge->SetText(std::move(text));
}

}
