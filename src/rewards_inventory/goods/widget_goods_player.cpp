#include "rewards_inventory/goods/widget_goods_player.h"

#include "app/session/player_context.h"
#include "common/text_format.h"
#include "economy/goods/player_bait_manager.h"
#include "economy/goods/player_loot_manager.h"
#include "economy/goods/player_power_up_manager.h"
#include "hud/widgets/menu_styles.h"

namespace tidewake {

namespace {

const StyleRef PlayerInventoryStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9DarkBrownPrefab", WHITE.WithAlpha(0.75f))});
const StyleRef AtLimitStyle = MenuStyles::Text({.Color = OrvelSettings::ColorSuperFontTop});
const StyleRef LimitStyle = OrvelStyle::On(AtLimitStyle, [](OrvelStyleData& data, const OrvelWidgetState&) {
    data.Alignment = OrvelAlign::BottomRight;
    data.FontName = OrvelSettings::FontVerySmallLabel;
    data.Margin = OrvelSpacingInfo(Fixed(0.25f), Fixed(0));
    data.Offset = Vec3{0, -0.25f, 0};
});

}

WidgetGoodsLootPlayer& WidgetGoodsLootPlayer::Create(PlayerContext& player, LootID lootId) {
    auto& widget = OrvelUtil::Create<WidgetGoodsLootPlayer>(OrvelSettings::TransparentStyle());
    widget._lootManager = &player.LootManager();
    widget._lootId = lootId;
    widget._pivot = &widget.Add(OrvelPivot::Create());
    auto& panel = widget._pivot->Add(OrvelSpacer::Create(PlayerInventoryStyle));
    panel.SetMargin(OrvelSize::Default(), Fluid(0.05f));
    PlayerGoodsManager& goods = player.GoodsManager();
    widget._widgetInventory =
        &panel.Add(WidgetGoodsLoot::CreateInventory(goods.GetLoot(lootId), widget._lootManager->GetConfig(lootId)));
    widget._maxCapacityLabel = &widget._widgetInventory->Add(OrvelLabel::Create(LimitStyle, ""));
    widget.RefreshMaxCapacity();
    goods.Events().LootInventoryChangedEvent.Join(widget, [&widget](const LootItem& loot, int delta) {
        if (loot.Id != widget._lootId) return;
        // Animates the new amount only if delta isn't 0. For the first amount that the server sends, delta is 0.
        widget._widgetInventory->RefreshLoot(loot, delta);
        widget.RefreshMaxCapacity();
    });
    return widget;
}

void WidgetGoodsLootPlayer::RefreshMaxCapacity() {
    bool isFull = _lootManager->HasReachedMaxCapacity(_lootId);
    _maxCapacityLabel->SetText(isFull ? FormatText("/{0:N0}", {_lootManager->GetConfig(_lootId)->MaxCapacity}) : "");
    _widgetInventory->SetLabelStyle(isFull ? AtLimitStyle : OrvelSettings::DefaultStyle());
}

WidgetGoodsBaitPlayer& WidgetGoodsBaitPlayer::Create(PlayerBaitManager& baits, uint16_t baitHashedId) {
    auto& widget = OrvelUtil::Create<WidgetGoodsBaitPlayer>(OrvelSettings::DefaultStyle());
    widget._baitWidget = &widget.Add(
        WidgetGoodsBait::CreateInventory(baits.Get(baitHashedId), &baits.GetConfigByHashedId(baitHashedId)));
    baits.Events().BaitInventoryChangedEvent.Join(
        widget, [&widget](const BaitItem& bait, int) { widget._baitWidget->UpdateBait(bait); });
    return widget;
}

WidgetGoodsPowerUpPlayer& WidgetGoodsPowerUpPlayer::Create(PlayerPowerUpManager& powerUps, uint16_t hashedId) {
    auto& widget = OrvelUtil::Create<WidgetGoodsPowerUpPlayer>(OrvelSettings::DefaultStyle());
    widget._powerUpWidget = &widget.Add(
        WidgetGoodsPowerUp::CreateInventory(powerUps.Get(hashedId), powerUps.GetConfigByHashedId(hashedId)));
    powerUps.Events().PowerUpInventoryChangedEvent.Join(
        widget, [&widget](const GoodsItem& item, int) { widget._powerUpWidget->UpdateGoods(item); });
    return widget;
}

}
