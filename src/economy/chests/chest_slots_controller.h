// Lets the player unlock and open the chests in the HUD's slots. The server decides what is in each slot.
#pragma once

#include "economy/chests/chest_slots_widgets.h"
#include "protocol/pending_request.h"

namespace tidewake {

class WidgetReward;

class ChestSlotsController : public Component {
public:
    ChestSlotsController& Setup(GameMenuContext& context, ChestSlotsWidgets& slots);

    // Until UnlockChestSlots is called, slots that look empty keep looking empty: a new chest may be about to fly into
    // one.
    void LockChestSlots() { _isLocked = true; }
    void UnlockChestSlots();
    // Flies the chest into a slot. If all slots are full, the player has to open or discard the chest.
    void OnChestReceived(WidgetReward& rewardWidget);

private:
    bool MaybeShowInventoryFullPopup(); // true if there is no space for the gear in a chest
    bool SendChestSlotOpen(const ChestSlot& slot);
    bool Pay(const GoodsItem& cost);
    void OnChestSlotClicked(int slotIndex);
    bool UnlockOrOpen(int slotIndex); // returns false if the gear inventory is full or the player can't pay
    void ShowSlotsOverflowPopup(const GoodsItem& chest);

    GameMenuContext* _context = nullptr;
    PlayerChestSlotsManager* _slotsManager = nullptr;
    ChestSlotsWidgets* _slots = nullptr;
    PendingRequest _request; // while it is unanswered, taps on slots are ignored: the reply may change what they hold
    bool _isLocked = false;
};

}
