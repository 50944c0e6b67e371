#include "hud/widget_fish_spawned.h"

#include "common/text_format.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_prefab.h"
#include "ui/orvel_settings.h"

namespace tidewake {

static const StyleRef LabelStyle =
    MenuStyles::Text({.Font = OrvelSettings::FontSmallLabel, .Alignment = OrvelAlign::Bottom});

WidgetFishSpawned& WidgetFishSpawned::Create(const FishConfig& fish, int amount) {
    auto& widget = OrvelUtil::Create<WidgetFishSpawned>(OrvelSettings::DefaultStyle());
    auto& burst = widget.Add(OrvelIcon::Create("Icons/bannerBurstPrefab"));
    burst.Object().SetScale(1.5f);
    auto& drawing = burst.Add(OrvelPrefab::Create(fish.GetMenuPrefabPath()));
    drawing.Add(OrvelLabel::Create(LabelStyle, FormatText("X{0}", {amount})));
    return widget;
}

}
