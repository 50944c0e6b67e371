// The goals of one player: what counts for them is counted here, and the player claims what is reached. Some are new
// every day.
#pragma once

#include "server/game/profile.h"

namespace tidewake::server {

struct Deed { // something that missions count
    MissionObjective Objective = MissionObjective::None;
    int Amount = 1;
    enum Rarity Rarity = Rarity::None; // of the fish or the gear
    enum Rating Rating = Rating::None; // of the fish
    enum Element Element = Element::None;
    bool IsPremium = false; // the bait
    int Multiplier = 1;     // baits on the hook
    uint16_t Chest = 0;

    bool CountsFor(const MissionConfig& mission) const;
};

class MissionBook {
public:
    struct State {
        int Redeemed = 0, Progress = 0;
    };
    using Missions = std::vector<const MissionConfig*>;

    MissionBook(const ServerData& data, const Profile& profile, std::string uid, const GameStageConfig& stage,
                int64_t day);

    // These answer the missions whose next tier is reached now.
    Missions Count(const Deed& deed);
    Missions Measure(); // what is not counted but simply there: friends, and the score of the fish book

    Missions BeginDay(int64_t day); // what has changed, if it is a new one: of the old ones, what is reached stays
    Missions Open() const;
    State Of(const MissionConfig& mission) const;
    std::optional<int> Redeem(const MissionConfig& mission); // the cash; none when nothing is to be claimed

private:
    bool IsWithinReach(const MissionConfig& mission) const;
    bool LivesHere(const MissionConfig& mission) const;           // a fish such as it asks for
    bool SetProgress(const MissionConfig& mission, int progress); // whether the next tier is reached with it
    void Save(const MissionConfig& mission);
    Missions Recall();
    void Draw(const Missions& earlier);

    ServerData _data;
    const Profile& _profile;
    std::string _uid;
    const GameStageConfig& _stage;
    int64_t _day = 0; // since 1970
    Missions _today;
    std::map<const MissionConfig*, State> _states;
};

}
