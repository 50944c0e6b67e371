// The four places in which a player's chests unlock. Time goes on while the player is away.
#pragma once

#include "model/wire_records.h"
#include "server/game/server_data.h"

namespace tidewake::server {

class ChestSlots {
public:
    static constexpr int COUNT = SlotState::COUNT;

    ChestSlots(const ServerData& data, std::string uid);

    const std::array<SlotState, COUNT>& Slots(); // as they are now
    uint16_t Overflow() const { return _overflow; }
    void Add(uint16_t chest);                  // without a free slot it has to wait for the player's word
    void Unlock(int slot, bool behindAnother); // only where one is locked and it is its turn
    void MakeReady(int slot);                  // at once
    uint16_t Take(int slot);                   // the chest
    uint16_t TakeOverflow();
    float HoursLeft(int slot); // 0 when it is ready

    uint16_t NextReward() const; // of an activity: the first few are small, then it goes in a circle
    void CountReward();

private:
    const ChestConfig* ConfigOf(uint16_t chest) const { return _data.Tables.ChestDB().GetConfigByHashedId(chest); }
    void Save();

    ServerData _data;
    std::string _uid;
    std::array<SlotState, COUNT> _slots;
    uint16_t _overflow = 0;
    int _rewards = 0; // of activities, so far
};

}
