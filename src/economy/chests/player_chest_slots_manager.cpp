#include "economy/chests/player_chest_slots_manager.h"

#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "common/game_date_time.h"
#include "common/text_format.h"
#include "gamedata/game_databases.h"
#include "protocol/chest_messages.h"

namespace tidewake {

PlayerChestSlotsManager& PlayerChestSlotsManager::Setup(GameContext& gameContext) {
    _gameContext = &gameContext;
    gameContext.LocalNotifications().RegisterScheduler(*this, [this] { return ScheduleNotifications(); });
    gameContext.ClientContext().SendChestSlotsStatusRequest();
    return *this;
}

void PlayerChestSlotsManager::UpdateStatus(const NetworkMessageChestSlotsStatusReply& message) {
    constexpr float UNKNOWN = 4; // hours to unlock a chest that isn't in the table
    _overflow = message.OverflowChestHashedID;
    Slots slots;
    for (const SlotState& state : message.States) {
        const ChestConfig* chest = _gameContext->Databases().ChestDB().GetConfigByHashedId(state.ChestHashedID);
        if (!chest && state.ChestHashedID)
            LogWarning(FormatText("Invalid chest hashed ID: {0}", {state.ChestHashedID}));
        int index = int(slots.size());
        if (index == SlotState::COUNT) break; // the HUD has no space for more slots
        slots[index] = {
            index, state.Status,
            state.UnlockTimeSecs ? std::optional(DateTime::FromUnixSeconds(state.UnlockTimeSecs)) : std::nullopt,
            GoodsItem(GoodsType::Chest, state.ChestHashedID, 1), chest ? chest->UnlockDurationHours : UNKNOWN};
    }
    bool isFirst = _slots.empty();
    SetSlots(std::move(slots));
    // If the game has reconnected while the player is away, these chests have no notifications yet.
    if (isFirst) _gameContext->LocalNotifications().ScheduleIfAway();
}

void PlayerChestSlotsManager::SetSlots(Slots slots) {
    _slots = std::move(slots);
    _events.ChestSlotUpdatedEvent.Raise();
    if (!_timeTracker) Start(_timeTracker, TimeTrackerCR());
}

// When a chest's time is over, marks it as unlocked and starts the timer of the queued chest. The server does the same.
Task PlayerChestSlotsManager::TimeTrackerCR() {
    co_await NextFrame();
    for (; IsUnlockingSlot(); co_await Seconds(0.5f)) {
        DateTime now = _gameContext->Time().UtcNow();
        Slots slots = _slots;
        bool changed = false;
        for (auto& [index, slot] : _slots) {
            if (!slot.Is(SlotStatus::Unlocking) || !slot.UnlockEndTime || *slot.UnlockEndTime > now) continue;
            slots[index].Status = SlotStatus::Unlocked;
            changed = true;
            auto next = std::ranges::find_if(slots, [](auto& entry) { return entry.second.Is(SlotStatus::Queued); });
            if (next == slots.end()) continue;
            next->second.Status = SlotStatus::Unlocking;
            next->second.UnlockEndTime = now.AddSeconds(double(next->second.UnlockDurationHours) * 3600);
        }
        if (changed) SetSlots(std::move(slots));
    }
}

const ChestSlot* PlayerChestSlotsManager::GetSlot(int index) const {
    auto slot = _slots.find(index);
    if (slot != _slots.end()) return &slot->second;
    LogError(FormatText("PlayerChestSlotsManager.GetSlot() invalid index: {0}", {index}));
    return nullptr;
}

const ChestSlot* PlayerChestSlotsManager::Find(SlotStatus status) const {
    for (auto& [index, slot] : _slots)
        if (slot.Is(status)) return &slot;
    return nullptr;
}

bool PlayerChestSlotsManager::IsQueuingAllowed() const { return _gameContext->IsVIP(); }

GoodsItem PlayerChestSlotsManager::GetOpenNowCost(float remainingHours) const {
    return LootItem{LootID::Cash, _gameContext->Databases().KeyValueDB().GetChestOpenCost(remainingHours)};
}

std::optional<GoodsItem> PlayerChestSlotsManager::GetOpenNowCost(const ChestSlot& slot) const {
    if (slot.Is(SlotStatus::Unlocked)) return {};
    if (!slot.Is(SlotStatus::Unlocking) || !slot.UnlockEndTime) return GetOpenNowCost(slot.UnlockDurationHours);
    return GetOpenNowCost(float(slot.UnlockEndTime->SecondsSince(_gameContext->Time().UtcNow()) / 3600));
}

DateTime PlayerChestSlotsManager::GetUnlockTime(const ChestSlot& slot) const {
    const ChestSlot* running = Find(SlotStatus::Unlocking);
    if (!running || !running->UnlockEndTime) return DateTime::Min();
    if (slot.Is(SlotStatus::Unlocking)) return slot.UnlockEndTime.value_or(DateTime::Min());
    return slot.Is(SlotStatus::Queued) ? running->UnlockEndTime->AddSeconds(double(slot.UnlockDurationHours) * 3600)
                                       : DateTime::Min();
}

std::vector<LocalNotificationData> PlayerChestSlotsManager::ScheduleNotifications() const {
    constexpr double ForgottenChestNotificationFireDelay = 3; // seconds after the player leaves the game
    std::vector<LocalNotificationData> notices;
    auto add = [&](DateTime when, const char* message, std::vector<TextArg> args = {}) {
        int ready = 0;
        for (auto& [index, slot] : _slots) {
            bool comes = slot.Is(SlotStatus::Unlocking) || slot.Is(SlotStatus::Queued);
            ready += slot.Is(SlotStatus::Unlocked) || (comes && GetUnlockTime(slot) <= when);
        }
        notices.push_back({when, "", message, std::move(args), ready});
    };
    for (auto& [index, slot] : _slots) {
        const ChestConfig* chest = _gameContext->Databases().ChestDB().GetConfigByHashedId(slot.Chest.ID);
        if (chest && (slot.Is(SlotStatus::Unlocking) || (slot.Is(SlotStatus::Queued) && chest->NeedsUnlock())))
            add(GetUnlockTime(slot), "txt_notificationChestReadyMsg", {chest->Title()});
    }
    DateTime soon = _gameContext->Time().UtcNow().AddSeconds(ForgottenChestNotificationFireDelay);
    if (HasUnlockableSlot()) add(soon, "txt_notificationChestUnlockableMsg");
    if (IsQueuingAllowed() && HasQueueableSlot()) add(soon, "txt_notificationChestQueueableMsg");
    return notices;
}

}
