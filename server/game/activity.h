// One round of what a room does together, or against each other.
#pragma once

#include "model/wire_records.h"
#include "server/game/server_data.h"

namespace tidewake::server {

struct Activity {
    const ActivityConfig* Config = nullptr;
    const FishConfig* Target = nullptr; // the only species that counts, if any
    int TargetAmount = 0, Progress = 0;
    int64_t Start = 0, End = 0; // seconds since 1970
    int Rest = 0;               // seconds after it, until the next is announced
    int Winners = 0;            // of a contest
    bool IsFinalized = false;
    std::vector<ActivityEntry> Ranking; // best first

    // None while no round can begin: its times are told by the time of day, so it may not pass midnight by the clock of
    // any player.
    static std::optional<Activity> Announce(const ServerData& data, const GameStageConfig& stage, int players,
                                            bool isQuick);

    bool Count(const std::string& uid, const FishConfig& fish, float scale, int coins); // false when it changes nothing
    bool IsWon() const { return !Config->IsCoop || Progress >= TargetAmount; }
    bool Pays(const std::string& uid) const; // at its end
};

}
