#include "economy/chests/chest_slots_controller.h"

#include "accounts_services/ads/game_ads_controller.h"
#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "economy/chests/chest_slot_popups.h"
#include "economy/shop/shop_menu_controller.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "rewards_inventory/gear/kit_inventory_menu_controller.h"
#include "rewards_inventory/gear/kit_popups.h"
#include "rewards_inventory/rewards/reward_menu_controller.h"
#include "rewards_inventory/rewards/widget_reward.h"

namespace tidewake {

ChestSlotsController& ChestSlotsController::Setup(GameMenuContext& context, ChestSlotsWidgets& slots) {
    _context = &context;
    _slotsManager = &context.Game().Player().ChestSlotsManager();
    _slots = &slots;
    slots.ClickedEvent.Join(*this, &ChestSlotsController::OnChestSlotClicked);
    _slotsManager->Events().ChestSlotUpdatedEvent.Join(
        *this, [this] { _slots->UpdateSlots(_slotsManager->GetSlots(), _isLocked); });
    return *this;
}

void ChestSlotsController::UnlockChestSlots() {
    _isLocked = false;
    _slots->UpdateSlots(_slotsManager->GetSlots());
}

bool ChestSlotsController::MaybeShowInventoryFullPopup() {
    if (!_context->Game().KitManager().IsInventoryFull()) return false;
    auto& popup = KitInventoryFullPopup::Create(*_context);
    popup.SellGearButtonClickedEvent.Join(*this, [this, &popup] {
        _context->Canvas().Close(popup);
        _context->KitMenu().ShowChooseKitTypeMenu();
    });
    _context->Canvas().Push(popup);
    return true;
}

bool ChestSlotsController::SendChestSlotOpen(const ChestSlot& slot) {
    if (MaybeShowInventoryFullPopup()) return false;
    ClientContext& client = _context->Game().ClientContext();
    client.SendChestSlotOpenRequest(slot.SlotIndex);
    // Taps on slots are ignored until the server replies. Otherwise, a second tap could pay for opening another chest,
    // because the server may already have moved one into this slot.
    _request.Ask(client.AwaitsAnswer(), PendingRequest::PATIENCE_WITH_MONEY);
    return true;
}

// Deducts the cost at once; the server does the same when it opens the chest. If the player can't afford the cost,
// offers to buy what is missing and returns false.
bool ChestSlotsController::Pay(const GoodsItem& cost) {
    GoodsInventory costs(cost);
    if (_context->Game().Player().GoodsManager().DoTransaction(costs, {})) return true;
    _context->Shop().OnMissingGoods(costs);
    return false;
}

void ChestSlotsController::OnChestSlotClicked(int slotIndex) {
    const ChestSlot* slot = _slotsManager->GetSlot(slotIndex);
    if (!slot || slot->Is(SlotStatus::Empty) || _request.IsOpen()) return;
    if (slot->Is(SlotStatus::Unlocked)) return void(SendChestSlotOpen(*slot));
    auto& popup = ChestSlotDetailsPopup::Create(*_context, *slot);
    auto close = [this, &popup] { _context->Canvas().Close(popup); };
    popup.OpenClickedEvent.Join(*this, [this, slotIndex, close, wasBusy = _slotsManager->IsUnlockingSlot()] {
        const ChestSlot* now = _slotsManager->GetSlot(slotIndex);
        bool isReady = now && now->Is(SlotStatus::Unlocked);
        // The popup's button starts to unlock the popup's chest. But while any chest is unlocking, the button opens the
        // popup's chest at once, for a price. If this has changed since the popup opened, the button's text is
        // outdated, so show the popup again.
        if (!isReady && wasBusy != _slotsManager->IsUnlockingSlot()) {
            close();
            OnChestSlotClicked(slotIndex);
        } else if (UnlockOrOpen(slotIndex)) {
            close();
        }
    });
    popup.WatchAdClickedEvent.Join(*this, [this, slotIndex, close] {
        const ChestSlot* now = _slotsManager->GetSlot(slotIndex);
        if (!now || now->Is(SlotStatus::Empty))
            return LogError("The player tried to watch an ad to open a chest on an invalid slot");
        if (MaybeShowInventoryFullPopup()) return;
        close();
        _context->Ads().ShowPlacementForSlot(AdPlacementDatabase::AdPlacementSkipChestTimer, slotIndex);
    });
    popup.QueueClickedEvent.Join(*this, [this, slotIndex, close] {
        close();
        if (_slotsManager->IsQueuingAllowed()) _context->Game().ClientContext().SendChestSlotQueueRequest(slotIndex);
    });
    _context->Canvas().Push(popup);
}

bool ChestSlotsController::UnlockOrOpen(int slotIndex) {
    const ChestSlot* slot = _slotsManager->GetSlot(slotIndex); // the slot may have changed since the popup opened
    if (!slot || slot->Is(SlotStatus::Empty)) return true;
    if (slot->Is(SlotStatus::Unlocked)) return SendChestSlotOpen(*slot);
    if (!_slotsManager->IsUnlockingSlot()) {
        ClientContext& client = _context->Game().ClientContext();
        client.SendChestSlotUnlockRequest(slotIndex);
        _request.Ask(client.AwaitsAnswer());
        return true;
    }
    if (MaybeShowInventoryFullPopup() || !Pay(*_slotsManager->GetOpenNowCost(*slot))) return false;
    _context->Events.ChestTimerSkippedEvent.Raise();
    return SendChestSlotOpen(*slot);
}

void ChestSlotsController::OnChestReceived(WidgetReward& rewardWidget) {
    ChestSlotEntryWidget* slot = _slots->FindAwaited(_slotsManager->GetSlots());
    if (!slot) {
        UnlockChestSlots();
        return ShowSlotsOverflowPopup(rewardWidget.Reward);
    }
    slot->IsAwaitingChest = true;
    Vec3 place = slot->Object().WorldPosition();
    AnimatedIconSpawnInfo info{.StartPos = rewardWidget.Object().WorldPosition(),
                               .EndPos = place,
                               .OnEndPosReached = {[this, place, slot] {
                                   slot->IsAwaitingChest = false;
                                   UnlockChestSlots();
                                   _context->Events.NewChestInSlotsEvent.Raise(place);
                               }},
                               .EndScale = 0.5f,
                               .VelocityMin = -4,
                               .VelocityMax = 4,
                               .PullForce = 80};
    if (rewardWidget.Parent()) rewardWidget.Parent()->Remove(rewardWidget);
    _context->Reward().AnimateGoods(rewardWidget.Object(), info, GoodsType::Chest);
}

void ChestSlotsController::ShowSlotsOverflowPopup(const GoodsItem& chest) {
    const ChestConfig* config = _context->Game().Databases().ChestDB().GetConfigByHashedId(chest.ID);
    GoodsItem cost = _slotsManager->GetOpenNowCost(config ? config->UnlockDurationHours : 0);
    _context->DoWhenReady([this, chest, cost] {
        if (_slotsManager->Overflow() != chest.ID) return; // this chest has moved into a slot that became free
        auto discard = [this](OrvelView& popup) {
            _context->Game().ClientContext().SendChestSlotDiscardOverflowRequest();
            _context->Canvas().Close(popup);
        };
        auto open = [this, chest, cost](OrvelView& popup) {
            auto confirm = [this, cost, &popup](OrvelView& confirmation) {
                if (MaybeShowInventoryFullPopup() || !Pay(cost)) return;
                _context->Canvas().Close(confirmation);
                _context->Canvas().Close(popup);
                _context->Game().ClientContext().SendChestSlotOpenOverflowRequest();
            };
            _context->Canvas().Push(ChestSlotOpenConfirmationPopup::Create(*_context, chest, cost, confirm));
        };
        _context->Canvas().Push(ChestSlotRewardPopup::Create(*_context, chest, cost, discard, open));
    });
}

}
