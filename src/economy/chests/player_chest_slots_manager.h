// The chests that wait until they can be opened, as the server tells of them. The end of an unlock is not waited for:
// it is known before.
#pragma once

#include "app/notices/local_notifications_manager.h"
#include "economy/goods/player_goods_manager.h"
#include "model/wire_records.h"

#include <map>

namespace tidewake {

class GameContext;
struct NetworkMessageChestSlotsStatusReply;

struct ChestSlot { // never changed, only replaced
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

    const Slots& GetSlots() const { return _slots; } // none before the server's first word
    const ChestSlot* GetSlot(int index) const;       // none, with an error, for no slot
    const ChestSlot* Find(SlotStatus status) const;  // the first one; none when no slot is so
    uint16_t Overflow() const { return _overflow; }  // a chest just won that found no free slot; 0: none
    bool IsUnlockingSlot() const { return Find(SlotStatus::Unlocking); }
    bool HasUnlockableSlot() const { return !IsUnlockingSlot() && Find(SlotStatus::Locked); }
    bool HasQueueableSlot() const { return !Find(SlotStatus::Queued) && IsUnlockingSlot() && Find(SlotStatus::Locked); }
    bool IsQueuingAllowed() const; // for VIPs

    GoodsItem GetOpenNowCost(float remainingHours) const;
    std::optional<GoodsItem> GetOpenNowCost(const ChestSlot& slot) const; // none when it can be opened anyway

private:
    void SetSlots(Slots slots);
    Task TimeTrackerCR();
    std::vector<LocalNotificationData> ScheduleNotifications() const;
    DateTime GetUnlockTime(const ChestSlot& slot) const; // never: the earliest date

    GameContext* _gameContext = nullptr;
    PlayerChestSlotsEvents _events;
    Slots _slots;
    uint16_t _overflow = 0;
    TaskHandle _timeTracker;
};

}
