// The four places in which a player's chests unlock. Time goes on while the player is away. More chests wait as goods.
#pragma once

#include "model/wire_records.h"
#include "server/game/server_data.h"

namespace tidewake::server {

class ChestSlots {
public:
    static constexpr int COUNT = SlotState::COUNT;

    ChestSlots(const ServerData& data, std::string uid);

    const std::array<SlotState, COUNT>& Slots(); // as they are now
    bool Add(uint16_t chest);                    // false without a free slot
    void Unlock(int slot, bool behindAnother);   // a locked one, now or next
    void MakeReady(int slot);                    // at once
    uint16_t Take(int slot);                     // the chest
    float HoursLeft(int slot);                   // 0 when it is ready

private:
    const ChestConfig* ConfigOf(uint16_t chest) const { return _data.Tables.ChestDB().GetConfigByHashedId(chest); }
    uint32_t EndOf(const SlotState& slot, int64_t begin) const; // of its unlocking, in seconds since 1970
    void Save();

    ServerData _data;
    std::string _uid;
    std::array<SlotState, COUNT> _slots;
};

}
