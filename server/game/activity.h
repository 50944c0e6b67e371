// One round of an activity: a goal that the players in a room share, or a contest between them.
#pragma once

#include "model/wire_records.h"
#include "server/game/server_data.h"

namespace tidewake::server {

struct Activity {
    const ActivityConfig* Config = nullptr;
    const FishConfig* Target = nullptr; // the only species that counts, if any
    int TargetAmount = 0, Progress = 0;
    int64_t Start = 0, End = 0; // seconds since 1970
    int Rest = 0;               // seconds from its end to the next announcement
    int Winners = 0;            // of a contest
    bool IsFinalized = false;
    std::vector<ActivityEntry> Ranking; // best first

    // Empty if no round can begin now. Its times are sent as times of day, so it must not run past midnight, not even
    // on a client whose clock is a little off.
    static std::optional<Activity> Announce(const ServerData& data, const GameStageConfig& stage, int players,
                                            bool isQuick);

    bool Count(const std::string& uid, const FishConfig& fish, float scale, int coins); // false if it doesn't count
    bool IsWon() const { return !Config->IsCoop || Progress >= TargetAmount; }
    bool Pays(const std::string& uid) const; // at its end
};

}
