// One round of an activity: a goal that the players in a room share, or a contest between them.
#pragma once

#include "model/wire_records.h"
#include "server/game/server_data.h"

namespace tidewake::server {

struct Activity {
    const ActivityConfig* Config = nullptr;
    const FishConfig* Target = nullptr; // the only species that counts; null if the activity doesn't ask for one
    int TargetAmount = 0, Progress = 0;
    int64_t Start = 0, End = 0; // seconds since 1970
    int Rest = 0;               // seconds from End to the next announcement
    int Winners = 0;            // number of players who win, if this is a contest
    bool IsFinalized = false;
    std::vector<ActivityEntry> Ranking; // best first

    // Chooses the next activity. Returns empty if none can begin now, such as shortly before midnight: clients receive
    // its start and end as times of day, and their clocks may be slightly off.
    // The goal grows with "pace", the number of average players who would catch as much as the players in this room.
    static std::optional<Activity> Announce(const ServerData& data, const GameStageConfig& stage, int players,
                                            double pace, bool isQuick);

    // Adds a catch to the player's score. False if this catch doesn't count.
    bool Count(const std::string& uid, const FishConfig& fish, float scale, int coins);
    bool IsWon() const { return !Config->IsCoop || Progress >= TargetAmount; }
    bool Pays(const std::string& uid) const; // true if the player wins a prize, as things stand now
};

}
