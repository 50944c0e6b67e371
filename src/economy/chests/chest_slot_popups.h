// Popups about a single chest: the choices for a chest in a slot, and those for a new chest that found no free slot.
#pragma once

#include "economy/chests/player_chest_slots_manager.h"
#include "ui/orvel_button.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class OrvelLayout;

// Shows the slot as it was when the popup opened; later changes to the slot don't appear.
class ChestSlotDetailsPopup : public OrvelView {
public:
    static ChestSlotDetailsPopup& Create(GameMenuContext& context, const ChestSlot& slot);
    Event<> OpenClickedEvent, WatchAdClickedEvent, QueueClickedEvent;

private:
    bool CanOfferAdWatch() const;
    void FillActionLayout(OrvelLayout& row);
    OrvelWidget& CreateOpenNowButton(OrvelLayout& row);
    OrvelWidget& CreateAdWatchLayout();
    OrvelWidget& CreateQueueLayout();
    Task UnlockTimerCR(OrvelLayout& row, OrvelButton& openNow);

    GameMenuContext* _context = nullptr;
    PlayerChestSlotsManager* _manager = nullptr;
    ChestSlot _slot;
    OrvelWidget* _adLayout = nullptr; // null if no ad can open the chest
};

// Asks the player to confirm the price for opening a chest at once. onOpenButtonClicked receives the popup and has to
// close it.
struct ChestSlotOpenConfirmationPopup {
    static OrvelView& Create(GameMenuContext& context, const GoodsItem& chest, const GoodsItem& openCost,
                             std::function<void(OrvelView&)> onOpenButtonClicked);
};

struct ChestSlotRewardPopup { // shown if a new chest finds no free slot; can't be closed without a choice
    static OrvelView& Create(GameMenuContext& context, const GoodsItem& chest, const GoodsItem& openCost,
                             std::function<void(OrvelView&)> onDiscardChest,
                             std::function<void(OrvelView&)> onOpenButtonClicked);
};

}
