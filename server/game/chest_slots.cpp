#include "server/game/chest_slots.h"

#include "common/date_time.h"

namespace tidewake::server {

ChestSlots::ChestSlots(const ServerData& data, std::string uid) : _data(data), _uid(std::move(uid)) {
    int64_t now = DateTime::UtcNow().UnixSeconds();
    for (auto& row :
         data.Store.Select("SELECT slot, chest, status, unlock_time FROM chest_slots WHERE uid = ?", {_uid}))
        if (auto slot = size_t(row.Number(0)); slot < COUNT && ConfigOf(uint16_t(row.Number(1))))
            _slots[slot] = {uint32_t(row.Number(3)), SlotStatus(row.Number(2)), uint16_t(row.Number(1))};
    // Correct unlock times that are too far in the future. The clock may have been wrong when the chest began to
    // unlock, or an update may have shortened the time that the chest needs.
    for (SlotState& slot : _slots)
        if (uint32_t end = EndOf(slot, now); slot.UnlockTimeSecs > end) {
            slot.UnlockTimeSecs = end;
            Save();
        }
}

uint32_t ChestSlots::EndOf(const SlotState& slot, int64_t begin) const {
    const ChestConfig* chest = ConfigOf(slot.ChestHashedID);
    return uint32_t(begin + int64_t(chest ? chest->UnlockDurationHours * 3600 : 0));
}

void ChestSlots::Save() {
    _data.Store.InTransaction([&] {
        for (size_t i = 0; i < COUNT; ++i)
            _data.Store.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) VALUES (?, ?, ?, ?, ?) "
                               "ON CONFLICT DO UPDATE SET chest = excluded.chest, status = excluded.status, "
                               "unlock_time = excluded.unlock_time",
                               {_uid, i, _slots[i].ChestHashedID, uint8_t(_slots[i].Status), _slots[i].UnlockTimeSecs});
    });
}

const std::array<SlotState, ChestSlots::COUNT>& ChestSlots::Slots() {
    int64_t now = DateTime::UtcNow().UnixSeconds();
    for (bool changed = true; changed;) { // a chest that is done starts the queued one, which may also be done by now
        changed = false;
        for (SlotState& slot : _slots) {
            if (slot.Status != SlotStatus::Unlocking || slot.UnlockTimeSecs > now) continue;
            slot.Status = SlotStatus::Unlocked;
            auto next = std::ranges::find(_slots, SlotStatus::Queued, &SlotState::Status);
            if (next != _slots.end()) {
                next->Status = SlotStatus::Unlocking;
                next->UnlockTimeSecs = EndOf(*next, slot.UnlockTimeSecs);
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
    // Slots() has already updated a chest whose time is over, so only a chest that is really unlocking blocks this one.
    bool isBusy = std::ranges::find(_slots, SlotStatus::Unlocking, &SlotState::Status) != _slots.end();
    if (state.Status != SlotStatus::Locked || !ConfigOf(state.ChestHashedID) || (isBusy && !behindAnother)) return;
    if (isBusy) {
        for (SlotState& other : _slots) // only one chest can be queued: the last one chosen
            if (other.Status == SlotStatus::Queued) other.Status = SlotStatus::Locked;
        state.Status = SlotStatus::Queued;
    } else {
        state.Status = SlotStatus::Unlocking;
        state.UnlockTimeSecs = EndOf(state, DateTime::UtcNow().UnixSeconds());
    }
    Save();
}

void ChestSlots::MakeReady(int slot) {
    SlotState& state = _slots[size_t(slot)];
    if (state.Status == SlotStatus::Empty) return;
    state.UnlockTimeSecs = uint32_t(DateTime::UtcNow().UnixSeconds());
    // If the chest is unlocking, Slots() finishes it and starts the queued one.
    if (state.Status != SlotStatus::Unlocking) state.Status = SlotStatus::Unlocked;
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
    // Count the current second as over. Otherwise, if the client's clock is slightly ahead, the price could be higher
    // than the client has just shown.
    return float(double(state.UnlockTimeSecs) - double(DateTime::UtcNow().UnixSeconds() + 1)) / 3600;
}

}
