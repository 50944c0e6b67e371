#include "server/game/chest_slots.h"

#include "common/date_time.h"

namespace tidewake::server {

ChestSlots::ChestSlots(const ServerData& data, std::string uid) : _data(data), _uid(std::move(uid)) {
    for (auto& row :
         data.Store.Select("SELECT slot, chest, status, unlock_time FROM chest_slots WHERE uid = ?", {_uid}))
        if (auto slot = size_t(row.Number(0)); slot < COUNT)
            _slots[slot] = {uint32_t(row.Number(3)), SlotStatus(row.Number(2)), uint16_t(row.Number(1))};
}

void ChestSlots::Save() {
    _data.Store.Together([&] {
        for (size_t i = 0; i < COUNT; ++i)
            _data.Store.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) VALUES (?, ?, ?, ?, ?) "
                               "ON CONFLICT DO UPDATE SET chest = excluded.chest, status = excluded.status, "
                               "unlock_time = excluded.unlock_time",
                               {_uid, i, _slots[i].ChestHashedID, uint8_t(_slots[i].Status), _slots[i].UnlockTimeSecs});
    });
}

const std::array<SlotState, ChestSlots::COUNT>& ChestSlots::Slots() {
    int64_t now = DateTime::UtcNow().UnixSeconds();
    for (bool changed = true; changed;) { // the next in the queue may be done too
        changed = false;
        for (SlotState& slot : _slots) {
            if (slot.Status != SlotStatus::Unlocking || slot.UnlockTimeSecs > now) continue;
            slot.Status = SlotStatus::Unlocked;
            auto next = std::ranges::find(_slots, SlotStatus::Queued, &SlotState::Status);
            if (next != _slots.end()) {
                next->Status = SlotStatus::Unlocking;
                const ChestConfig* chest = ConfigOf(next->ChestHashedID);
                next->UnlockTimeSecs = slot.UnlockTimeSecs + uint32_t(chest ? chest->UnlockDurationHours * 3600 : 0);
            }
            changed = true;
        }
        if (changed) Save();
    }
    return _slots;
}

bool ChestSlots::Add(uint16_t chest) {
    auto free = std::ranges::find(_slots, SlotStatus::Empty, &SlotState::Status);
    if (free == _slots.end()) return false;
    *free = {0, SlotStatus::Locked, chest};
    Save();
    return true;
}

void ChestSlots::Unlock(int slot, bool behindAnother) {
    Slots();
    SlotState& state = _slots[size_t(slot)];
    bool isBusy = std::ranges::find(_slots, SlotStatus::Unlocking, &SlotState::Status) != _slots.end();
    bool isQueued = std::ranges::find(_slots, SlotStatus::Queued, &SlotState::Status) != _slots.end();
    const ChestConfig* chest = ConfigOf(state.ChestHashedID);
    if (state.Status != SlotStatus::Locked || !chest || isBusy != behindAnother || (behindAnother && isQueued)) return;
    state.Status = behindAnother ? SlotStatus::Queued : SlotStatus::Unlocking;
    if (!behindAnother)
        state.UnlockTimeSecs = uint32_t(DateTime::UtcNow().UnixSeconds() + int64_t(chest->UnlockDurationHours * 3600));
    Save();
}

void ChestSlots::MakeReady(int slot) {
    SlotState& state = _slots[size_t(slot)];
    if (state.Status == SlotStatus::Empty) return;
    bool wasRunning = state.Status == SlotStatus::Unlocking;
    state.Status = SlotStatus::Unlocking; // ends now, so that the next one begins
    state.UnlockTimeSecs = uint32_t(DateTime::UtcNow().UnixSeconds());
    if (!wasRunning) state.Status = SlotStatus::Unlocked;
    Slots();
    Save();
}

uint16_t ChestSlots::Take(int slot) {
    MakeReady(slot);
    uint16_t chest = std::exchange(_slots[size_t(slot)], SlotState()).ChestHashedID;
    Save();
    return chest;
}

float ChestSlots::HoursLeft(int slot) {
    const SlotState& state = Slots()[size_t(slot)];
    const ChestConfig* chest = ConfigOf(state.ChestHashedID);
    if (!chest || state.Status == SlotStatus::Unlocked) return 0;
    if (state.Status != SlotStatus::Unlocking) return chest->UnlockDurationHours;
    return float(double(state.UnlockTimeSecs) - double(DateTime::UtcNow().UnixSeconds())) / 3600;
}

}
