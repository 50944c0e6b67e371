// The chests beside the sea, one under the other.
#pragma once

#include "economy/chests/player_chest_slots_manager.h"
#include "ui/orvel_button.h"
#include "ui/orvel_grid.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_layout.h"

namespace tidewake {

class GameMenuContext;

class ChestSlotEntryWidget : public OrvelButton {
public:
    static ChestSlotEntryWidget& Create(GameMenuContext& context, const ChestSlot& slot);
    const ChestSlot& Slot() const { return _slot; }
    void RefreshSlot(const ChestSlot& slot);
    bool IsAwaitingChest = false;                         // one is flying here; until then it looks empty
    bool HandleFinger(const FingerRef& finger) override { // an empty one is only water to the player
        return !_slot.Is(SlotStatus::Empty) && OrvelButton::HandleFinger(finger);
    }

protected:
    void LayoutChildsImpl() override;

private:
    void UpdateLayout();
    Task WatchUnlockTimerCR();

    GameMenuContext* _context = nullptr;
    ChestSlot _slot;
    OrvelWidget* _chestIcon = nullptr;
    OrvelLabel* _openCostLabel = nullptr;
    TweenSequence _bounceAnim; // of what can be opened
    TaskHandle _unlockTimer;
};

class ChestSlotsWidgets : public OrvelWidget {
public:
    static ChestSlotsWidgets& Create(GameMenuContext& context); // always as high as what there is
    Event<int> ClickedEvent;

    // While a chest is awaited, none appears where none was: it will be seen flying there.
    void UpdateSlots(const PlayerChestSlotsManager::Slots& slots, bool isAwaited = false);
    ChestSlotEntryWidget* FindAwaited(const PlayerChestSlotsManager::Slots& slots) const; // none: it has no slot
    ChestSlotEntryWidget* Find(SlotStatus status) const; // as it is shown; none when no entry is so

private:
    GameMenuContext* _context = nullptr;
    OrvelGrid* _grid = nullptr;
    std::map<int, ChestSlotEntryWidget*> _slots;
};

// How likely each rarity is inside
OrvelWidget& CreateChestPotentialRewardWidget(GameMenuContext& context, const GoodsItem& chest);

}
