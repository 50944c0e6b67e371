// One player's missions: counts their progress, and lets the player claim the rewards. Some missions are new every day.
#pragma once

#include "server/game/profile.h"

namespace tidewake::server {

struct MissionEvent { // something a player did that missions may count
    MissionObjective Objective = MissionObjective::None;
    int Amount = 1;
    enum Rarity Rarity = Rarity::None; // of the fish or the gear
    enum Rating Rating = Rating::None; // of the fish
    enum Element Element = Element::None;
    bool IsPremium = false; // whether the bait is premium
    int Multiplier = 1;     // number of baits on the hook
    uint16_t Chest = 0;

    bool CountsFor(const MissionConfig& mission) const;
};

class MissionTracker {
public:
    struct State {
        int Redeemed = 0, Progress = 0;
    };
    using Missions = std::vector<const MissionConfig*>;

    MissionTracker(const ServerData& data, const Profile& profile, std::string uid, const GameStageConfig& stage,
                   int64_t day);

    // Count and Measure return the missions that have just reached their next tier.
    Missions Count(const MissionEvent& event);
    Missions Measure(); // for progress that is looked up instead of counted: friends, and the fish book's score

    // Draws new daily missions if this is a new day, and returns those that have changed. Missions whose reward is
    // still unclaimed stay.
    Missions BeginDay(int64_t day);
    Missions Open() const;
    State Of(const MissionConfig& mission) const;
    std::optional<int> Redeem(const MissionConfig& mission); // returns the cash earned; empty if nothing can be claimed

private:
    bool IsWithinReach(const MissionConfig& mission) const;
    bool LivesHere(const MissionConfig& mission) const;           // true if the mission's fish live on this stage
    bool SetProgress(const MissionConfig& mission, int progress); // true if this reaches the next tier
    void Save(const MissionConfig& mission);
    Missions Recall();
    void Draw(const Missions& earlier);

    ServerData _data;
    const Profile& _profile;
    std::string _uid;
    const GameStageConfig& _stage;
    int64_t _day = 0; // the day of the missions in _today, in days since 1970
    Missions _today;
    std::map<const MissionConfig*, State> _states;
};

}
