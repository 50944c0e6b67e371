// The HUD's column of chest slots.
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
    bool IsAwaitingChest = false;                         // a chest is flying here; the slot looks empty until it lands
    bool HandleFinger(const FingerRef& finger) override { // an empty slot lets touches through to the sea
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
    TweenSequence _bounceAnim; // runs while the chest is ready to be opened
    TaskHandle _unlockTimer;
};

class ChestSlotsWidgets : public OrvelWidget {
public:
    static ChestSlotsWidgets& Create(GameMenuContext& context); // the widget's height fits the number of slots
    Event<int> ClickedEvent;

    // If isAwaited, a new chest in an empty slot stays hidden, because it is about to fly there.
    void UpdateSlots(const PlayerChestSlotsManager::Slots& slots, bool isAwaited = false);
    // Returns the slot that a new chest will fly into: the slot still looks empty, but has a chest according to the
    // given slots. Returns null if there is none.
    ChestSlotEntryWidget* FindAwaited(const PlayerChestSlotsManager::Slots& slots) const;
    ChestSlotEntryWidget* Find(SlotStatus status) const; // the first slot that shows this status, or null

private:
    GameMenuContext* _context = nullptr;
    OrvelGrid* _grid = nullptr;
    std::map<int, ChestSlotEntryWidget*> _slots;
};

// Lists how likely the chest is to contain gear of each rarity.
OrvelWidget& CreateChestPotentialRewardWidget(GameMenuContext& context, const GoodsItem& chest);

}
