// A player's missions: counts what the player does, pays the rewards, and tells the client.
#include "gamedata/fish_util.h"
#include "server/game/player.h"

namespace tidewake::server {

void Player::Count(const MissionEvent& event) { SendMissions(Missions.Count(event)); }

void Player::CountCatch(const FishConfig& fish, float scale, int coins, MissionEvent event) {
    event.Rarity = fish.Rarity;
    event.Rating = FishUtil::ComputeRatingFromFactor(scale);
    event.Element = fish.Element;
    for (auto [objective, amount] : {std::pair{MissionObjective::CatchFish, 1}, {MissionObjective::SellFish, coins}}) {
        event.Objective = objective;
        event.Amount = amount;
        Count(event);
    }
    SendMissions(Missions.Measure());
}

void Player::SendMissions() {
    Missions.Measure();
    SendMissions(Missions.Open());
}

void Player::SendMissions(const MissionTracker::Missions& missions) {
    if (missions.empty()) return;
    std::vector<wire::MissionStateData> states;
    for (const MissionConfig* mission : missions) {
        MissionTracker::State state = Missions.Of(*mission);
        states.emplace_back(mission->HashedID(), uint8_t(state.Redeemed), uint32_t(state.Progress));
    }
    SendMessage([&](auto& b) { return wire::CreateMessageMissionStateUpdate(b, b.CreateVectorOfStructs(states)); });
}

void Player::RedeemMission(uint16_t id) {
    const MissionConfig* mission = _data.Tables.MissionDB().GetConfigByHashedId(id);
    if (!mission) return;
    std::optional<int> cash = Missions.Redeem(*mission);
    GoodsItem reward = LootItem{LootID::Cash, cash.value_or(0)};
    if (cash)
        Profile.Exchange({}, reward);
    else
        Profile.Correct(reward);
    SendMissions({mission});
}

}
