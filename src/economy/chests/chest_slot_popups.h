// What can be done with a chest: one in a slot, and one that found no free slot.
#pragma once

#include "economy/chests/player_chest_slots_manager.h"
#include "ui/orvel_button.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class OrvelLayout;

// It shows the slot as it was when it opened.
class ChestSlotDetailsPopup : public OrvelView {
public:
    static ChestSlotDetailsPopup& Create(GameMenuContext& context, const ChestSlot& slot);
    Event<> OpenClickedEvent, WatchAdClickedEvent, QueueClickedEvent;

private:
    bool CanOfferAdWatch() const;
    void FillActionLayout(OrvelLayout& row);
    OrvelWidget& CreateOpenNowButton();
    OrvelWidget& CreateAdWatchLayout();
    OrvelWidget& CreateQueueLayout();
    Task UnlockTimerCR(OrvelButton& openNow);

    GameMenuContext* _context = nullptr;
    PlayerChestSlotsManager* _manager = nullptr;
    ChestSlot _slot;
};

struct ChestSlotOpenConfirmationPopup { // the action gets the popup
    static OrvelView& Create(GameMenuContext& context, const GoodsItem& chest, const GoodsItem& openCost,
                             std::function<void(OrvelView&)> onOpenButtonClicked);
};

struct ChestSlotRewardPopup { // of full slots; only its buttons lead out
    static OrvelView& Create(GameMenuContext& context, const GoodsItem& chest, const GoodsItem& openCost,
                             std::function<void(OrvelView&)> onDiscardChest,
                             std::function<void(OrvelView&)> onOpenButtonClicked);
};

}
