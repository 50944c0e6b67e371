// The four slots in which a player's chests unlock, even while the player is away. Further chests wait among the
// player's goods.
#pragma once

#include "model/wire_records.h"
#include "server/game/server_data.h"

namespace tidewake::server {

class ChestSlots {
public:
    static constexpr int COUNT = SlotState::COUNT;

    ChestSlots(const ServerData& data, std::string uid);

    const std::array<SlotState, COUNT>& Slots(); // first updates chests whose unlock time is over
    bool Add(uint16_t chest);                    // false if no slot is free
    // Starts unlocking a locked chest. If another one is unlocking, queues this one or, without behindAnother, does
    // nothing.
    void Unlock(int slot, bool behindAnother);
    void MakeReady(int slot);  // ends the chest's waiting time
    uint16_t Take(int slot);   // returns the chest and empties the slot
    float HoursLeft(int slot); // hours until the chest can be opened; 0 if it already can

private:
    const ChestConfig* ConfigOf(uint16_t chest) const { return _data.Tables.ChestDB().GetConfigByHashedId(chest); }
    uint32_t EndOf(const SlotState& slot, int64_t begin) const; // when unlocking ends, in seconds since 1970
    void Save();

    ServerData _data;
    std::string _uid;
    std::array<SlotState, COUNT> _slots;
};

}
