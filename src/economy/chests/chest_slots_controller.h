// Lets the player unlock and open the chests of the HUD. What a slot is, the server says.
#pragma once

#include "economy/chests/chest_slots_widgets.h"
#include "protocol/question.h"

namespace tidewake {

class WidgetReward;

class ChestSlotsController : public Component {
public:
    ChestSlotsController& Setup(GameMenuContext& context, ChestSlotsWidgets& slots);

    // Meanwhile empty slots stay as they are shown: a new chest is on its way to one.
    void LockChestSlots() { _isLocked = true; }
    void UnlockChestSlots();
    void OnChestReceived(WidgetReward& rewardWidget); // flies into its slot

private:
    bool MaybeShowInventoryFullPopup(); // true when there is no room for what lies in a chest
    bool SendChestSlotOpen(const ChestSlot& slot);
    bool Pay(const GoodsItem& cost);
    void OnChestSlotClicked(int slotIndex);
    bool UnlockOrOpen(int slotIndex); // false: the player has to decide something first
    void ShowSlotsOverflowPopup(const GoodsItem& chest);

    GameMenuContext* _context = nullptr;
    PlayerChestSlotsManager* _slotsManager = nullptr;
    ChestSlotsWidgets* _slots = nullptr;
    Question _request; // until it is answered no slot acts: by then another chest may lie there, or be unlocking
    bool _isLocked = false;
};

}
