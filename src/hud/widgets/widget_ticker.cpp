#include "hud/widgets/widget_ticker.h"

#include "engine/scene.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_settings.h"

namespace tidewake {

namespace {

constexpr float EndTickerSpaces = 2, // gap between the end of the text and its next copy, in world units
    ScrollSpeed = 2;                 // world units per second

const StyleRef TickerStyle = MenuStyles::Box(
    {.Background = Slice9("Slice9/Slice9DarkPrefab", WHITE.WithAlpha(0.7f)), .Margin = {Fixed(-0.05f), Fixed(0)}});
const StyleRef TickerLabelStyle =
    MenuStyles::Text({.Font = OrvelSettings::FontBigLabel,
                      .Alignment = OrvelAlign::Left,
                      .Margin = OrvelSpacingInfo(Fixed(0.25f)),
                      .Offset = Vec3{0, 0.12f, 0}}); // otherwise the lower end of a g would be cut off
}

WidgetTicker& WidgetTicker::Create(StyleRef style) {
    auto& ticker = OrvelUtil::Create<WidgetTicker>(std::move(style));
    ticker._viewport = &ticker.Add(OrvelViewport::Create(TickerStyle));
    ticker._pivot = &ticker._viewport->Add(OrvelPivot::Create());
    ticker._label1 = &ticker._pivot->Add(OrvelLabel::Create(TickerLabelStyle, ""));
    ticker._second = &ticker._pivot->Add(OrvelPivot::Create());
    ticker._label2 = &ticker._second->Add(OrvelLabel::Create(TickerLabelStyle, ""));
    for (OrvelLabel* label : {ticker._label1, ticker._label2}) label->SetAutoSizing(false).SetWordWrapping(false);
    return ticker;
}

void WidgetTicker::SetText(const std::string& text) {
    for (OrvelLabel* label : {_label1, _label2}) label->SetText(text);
}

// Scrolls the text if it is too wide. This is checked in every frame, because the width is known only after the text
// has been set.
void WidgetTicker::OnUpdate() {
    float width = _label1->GetTextBounds().Size().X;
    _scrolls = width > _viewport->ZoneWidth();
    _label2->SetVisible(_scrolls);
    if (!_scrolls) {
        if (std::exchange(_way, 0) != 0) _pivot->SetOffset({});
        return;
    }
    _second->SetOffset({width + EndTickerSpaces, 0, 0});
    _way = std::fmod(_way + ScrollSpeed * Scene().Time().Step, width + EndTickerSpaces);
    _pivot->SetOffset({-_way, 0, 0});
}

}
