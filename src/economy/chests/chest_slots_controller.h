// Lets the player unlock and open the chests in the HUD's slots. The server decides what is in each slot.
#pragma once

#include "economy/chests/chest_slots_widgets.h"
#include "protocol/pending_request.h"

namespace tidewake {

class WidgetReward;

class ChestSlotsController : public Component {
public:
    ChestSlotsController& Setup(GameMenuContext& context, ChestSlotsWidgets& slots);

    // Hides new chests in empty slots until UnlockChestSlots is called, because they may still have to fly there.
    void LockChestSlots() { _isLocked = true; }
    void UnlockChestSlots();
    // Flies the chest into a slot. If all slots are full, the player has to open or discard the chest.
    void OnChestReceived(WidgetReward& rewardWidget);

private:
    bool MaybeShowInventoryFullPopup(); // returns true if the player has no space for more gear
    bool SendChestSlotOpen(const ChestSlot& slot);
    bool Pay(const GoodsItem& cost);
    void OnChestSlotClicked(int slotIndex);
    bool UnlockOrOpen(int slotIndex); // returns false if the gear inventory is full or the player can't pay
    void ShowSlotsOverflowPopup(const GoodsItem& chest);

    GameMenuContext* _context = nullptr;
    PlayerChestSlotsManager* _slotsManager = nullptr;
    ChestSlotsWidgets* _slots = nullptr;
    // While this request is pending, taps on slots are ignored, because the reply may change what the slots contain.
    PendingRequest _request;
    bool _isLocked = false;
};

}
