#include "hud/widget_fish_spawned.h"

#include "common/text_format.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_prefab.h"
#include "ui/orvel_settings.h"

namespace tidewake {

static const StyleRef LabelStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.Alignment = OrvelAlign::Bottom;
        data.FontName = OrvelSettings::FontSmallLabel;
    });

WidgetFishSpawned& WidgetFishSpawned::Create(const FishConfig& fish, int amount) {
    auto& widget = OrvelUtil::Create<WidgetFishSpawned>(OrvelSettings::DefaultStyle());
    auto& burst = widget.Add(OrvelIcon::Create("Icons/bannerBurstPrefab"));
    burst.Object().SetScale(1.5f);
    auto& drawing = burst.Add(OrvelPrefab::Create(fish.GetMenuPrefabPath()));
    drawing.Add(OrvelLabel::Create(LabelStyle, FormatText("X{0}", {amount})));
    return widget;
}

}
