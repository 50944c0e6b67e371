#include "rewards_inventory/widget_goods_loot_player.h"

#include "common/text_format.h"
#include "economy/player_goods_manager.h"
#include "engine/motion/tween.h"
#include "gamedata/loot_database.h"
#include "ui/orvel_extension.h"

namespace tidewake {

static const StyleRef PlayerInventoryStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.BackgroundRendererDescriptor = Slice9("Slice9/Slice9DarkBrownPrefab", WHITE.WithAlpha(0.75f));
    });

WidgetGoodsLootPlayer& WidgetGoodsLootPlayer::Create(PlayerGoodsManager& goods, LootID lootId) {
    auto& widget = OrvelUtil::Create<WidgetGoodsLootPlayer>(OrvelSettings::TransparentStyle());
    widget._lootId = lootId;
    widget._shown = goods.GetLoot(lootId).Amount;
    widget._icon = &OrvelIcon::Create(LootConfig{.Id = lootId}.GetPrefabPath());
    widget._icon->SetConstraint(OrvelConstraint::Square).SetSize(Fixed(2.2f));
    widget._label = &OrvelLabel::Create(FormatText("{0:N0}", {widget._shown}));
    widget._label->SetMargin(Fixed(0.3f), Fixed(0.2f));
    widget._pivot = &widget.Add(OrvelPivot::Create());
    widget._pivot->Add(OrvelSpacer::Create(PlayerInventoryStyle)).Add(Row(*widget._icon, *widget._label));
    goods.Events().LootInventoryChangedEvent.Join(widget, &WidgetGoodsLootPlayer::OnLootChanged);
    return widget;
}

void WidgetGoodsLootPlayer::OnLootChanged(const LootItem& item, int) {
    if (item.Id != _lootId) return;
    constexpr float SECONDS = 0.5f;
    if (item.Amount > _shown) DOBerp(*_icon, 1.4f, 0.25f);
    _count.Kill();
    _count = Tweens::Between(*this, SECONDS, float(_shown), float(item.Amount), [this](float amount) {
        _label->SetText(FormatText("{0:N0}", {_shown = int(std::nearbyint(amount))}));
    });
}

}
