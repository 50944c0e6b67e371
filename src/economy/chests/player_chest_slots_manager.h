// The player's chest slots, as the server last sent them. When a chest's unlock time is over, the client updates the
// slots itself.
#pragma once

#include "app/notices/local_notifications_manager.h"
#include "economy/goods/player_goods_manager.h"
#include "model/wire_records.h"

#include <map>

namespace tidewake {

class GameContext;
struct NetworkMessageChestSlotsStatusReply;

struct ChestSlot { // never changed in place: each update replaces all slots
    int SlotIndex = 0;
    SlotStatus Status = SlotStatus::Empty;
    std::optional<DateTime> UnlockEndTime;
    GoodsItem Chest;
    float UnlockDurationHours = 0;

    bool Is(SlotStatus status) const { return Status == status; }
};

struct PlayerChestSlotsEvents {
    Event<> ChestSlotUpdatedEvent;
};

class PlayerChestSlotsManager : public Component {
public:
    using Slots = std::map<int, ChestSlot>;

    PlayerChestSlotsManager& Setup(GameContext& gameContext);
    PlayerChestSlotsEvents& Events() { return _events; }
    void UpdateStatus(const NetworkMessageChestSlotsStatusReply& message);

    const Slots& GetSlots() const { return _slots; } // empty until the server has sent them
    const ChestSlot* GetSlot(int index) const;       // null, and an error is logged, if there is no such slot
    const ChestSlot* Find(SlotStatus status) const;  // the first slot with this status, or null
    uint16_t Overflow() const { return _overflow; }  // ID of a new chest for which no slot is free, or 0
    bool IsUnlockingSlot() const { return Find(SlotStatus::Unlocking); }
    bool HasUnlockableSlot() const { return !IsUnlockingSlot() && Find(SlotStatus::Locked); }
    bool HasQueueableSlot() const { return !Find(SlotStatus::Queued) && IsUnlockingSlot() && Find(SlotStatus::Locked); }
    bool IsQueuingAllowed() const; // true for players with a VIP pass

    GoodsItem GetOpenNowCost(float remainingHours) const;
    std::optional<GoodsItem> GetOpenNowCost(const ChestSlot& slot) const; // empty if the chest is already unlocked

private:
    void SetSlots(Slots slots);
    Task TimeTrackerCR();
    std::vector<LocalNotificationData> ScheduleNotifications() const;
    DateTime GetUnlockTime(const ChestSlot& slot) const; // DateTime::Min() if the slot is neither unlocking nor queued

    GameContext* _gameContext = nullptr;
    PlayerChestSlotsEvents _events;
    Slots _slots;
    uint16_t _overflow = 0;
    TaskHandle _timeTracker;
};

}
