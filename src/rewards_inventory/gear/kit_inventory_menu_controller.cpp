#include "rewards_inventory/gear/kit_inventory_menu_controller.h"

#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "app/shell/system_context.h"
#include "common/localization.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/reward_queue/reward_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "fishing/gear/kit_manager.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "rewards_inventory/gear/choose_kit_type_menu_view.h"
#include "rewards_inventory/gear/kit_inventory_menu_view.h"
#include "rewards_inventory/gear/kit_popups.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "rewards_inventory/rewards/reward_menu_controller.h"

namespace tidewake {

KitInventoryMenuController& KitInventoryMenuController::Setup(GameMenuContext& context) {
    _context = &context;
    KitManager& kits = context.Game().KitManager();
    kits.Events().KitLoadoutUpdatedEvent.Join(*this, [this, &kits](const KitLoadout& loadout) {
        if (&loadout == kits.GetMyLoadout()) _kitLoadoutChanged = true;
    });
    // At its last level, a kit may get a cosmetic effect. Other players see the effect only after the player has
    // rejoined.
    kits.Events().KitUpdatedEvent.Join(*this, [this, &kits](Kit& kit) {
        const KitLoadout* loadout = kits.GetMyLoadout();
        if (loadout && loadout->HasKit(kit) && kit.IsMaxed() && kit.GetCosmeticEffect()) _kitLoadoutChanged = true;
    });
    return *this;
}

void KitInventoryMenuController::ShowChooseKitTypeMenu() {
    const KitLoadout* loadout = _context->Game().KitManager().GetMyLoadout();
    if (!loadout) return; // the server hasn't sent it yet
    auto& view = ChooseKitTypeMenuView::Create(*_context, *loadout, [this] {
        _context->Canvas().Pop();
        if (_kitLoadoutChanged) Start(_rejoining, RejoinCR());
    });
    view.GetMoreButton->AddCallback([this] { _context->Shop().Show(ShopTab::Gear); });
    view.KitClickedEvent.Join(*this, &KitInventoryMenuController::ShowKitInventory);
    _kitLoadoutChanged = false;
    _context->Canvas().Push(view);
}

// Rejoining the room closes all screens. So first wait until the player has closed all popups, and until everything
// that follows from them, such as an ad, is over.
Task KitInventoryMenuController::RejoinCR() {
    // True if the player isn't fishing and no screen or popup is open
    auto isFree = [this] { return _context->IsReady() && !_context->System().Canvas().Peek(); };
    const RewardManager& rewards = _context->Game().RewardManager();
    while (!isFree() || !rewards.IsIdle()) {
        co_await Until{isFree};
        co_await Seconds(1); // a reward may still be on its way from the server
        // Rewards that are still flying to the HUD may bring a new level.
        co_await Until{[&] { return rewards.IsIdle() || !isFree(); }};
    }
    _context->Game().Reconnect();
}

void KitInventoryMenuController::ShowKitInventory(GoodsType gearTypeFilter) {
    GameContext& game = _context->Game();
    game.ClientContext().SendKitInventoryRequest(gearTypeFilter);
    Kit* current = game.KitManager().GetMyLoadout()->GetKit(gearTypeFilter);
    if (!current) return;
    auto& view = KitInventoryMenuView::Create(*_context, gearTypeFilter, *current);
    view.SelectEvent.Join(*this, [](Kit& kit) { kit.Acknowledge(); });
    view.FavoriteEvent.Join(*this, [this](Kit& kit) {
        _context->Events.GearFavoriteToggledEvent.Raise();
        kit.ToggleFavorite();
    });
    view.SellEvent.Join(*this, &KitInventoryMenuController::SellKit);
    view.UpgradeEvent.Join(*this, [this, &view](Kit& kit) { UpgradeKit(view, kit); });
    view.EquipEvent.Join(*this, [this, &view](Kit& kit) { EquipKit(view, kit); });
    _context->Canvas().Push(view);
}

void KitInventoryMenuController::SellKit(Kit& kit) {
    GoodsItem reward = kit.GetSellReward();
    auto sell = [this, &kit, reward](KitDetailsPopup& popup, Vec3 buttonPosition) {
        if (kit.Sell()) {
            _context->Game().Player().GoodsManager().DoTransaction({}, reward);
            if (SceneObject* counter = _context->HudView().GetGoodsItemInventoryTransform(reward))
                _context->Reward().SpawnLoot(LootID(reward.ID), reward.Amount,
                                             {.StartPos = buttonPosition, .EndPos = counter->WorldPosition()});
            _context->Events.GearSoldEvent.Raise();
        }
        _context->Canvas().Close(popup);
    };
    std::string price = "+" + MenuGoodsCostHelper::CostToString(reward, *_context);
    _context->Canvas().Push(
        KitDetailsPopup::Create(*_context, "txt_kitInventorySellConfirmationTitle", "txt_kitInventorySellConfirmation",
                                _context->Game().Localization().GetString("txt_kitInventorySell", {price}), kit, sell));
}

void KitInventoryMenuController::UpgradeKit(const KitInventoryMenuView& view, Kit& kit) {
    if (kit.IsMaxed()) return;
    GoodsInventory cost(kit.GetUpgradeCost());
    if (!_context->Game().Player().GoodsManager().DoTransaction(cost, {})) return _context->Shop().OnMissingGoods(cost);
    kit.Upgrade();
    _context->Events.GearUpgradedEvent.Raise(kit.GearConfig().Type, view.GetGearWidgetPos());
}

void KitInventoryMenuController::EquipKit(KitInventoryMenuView& view, Kit& kit) {
    _context->Events.GearEquipEvent.Raise(kit.GearConfig());
    kit.Acknowledge();
    _context->Game().KitManager().GetMyLoadout()->ChangeKit(kit);
    _context->Canvas().Close(view);
}

}
