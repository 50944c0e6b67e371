// What the mission book counts and pays, as clients hear of it.
#include "server/game/room.h"

namespace tidewake::server {

void Room::Count(Client& client, const Deed& deed) { TellMissions(client, client.Missions->Count(deed)); }

void Room::TellMissions(Client& client, const MissionBook::Missions& missions) {
    if (missions.empty()) return;
    std::vector<wire::MissionStateData> states;
    for (const MissionConfig* mission : missions) {
        MissionBook::State state = client.Missions->Of(*mission);
        states.emplace_back(mission->HashedID(), uint8_t(state.Redeemed), uint32_t(state.Progress));
    }
    Tell(client, [&](auto& b) { return wire::CreateMessageMissionStateUpdate(b, b.CreateVectorOfStructs(states)); });
}

void Room::RedeemMission(Client& client, uint16_t id) {
    const MissionConfig* mission = _data.Tables.MissionDB().GetConfigByHashedId(id);
    if (!mission) return;
    std::optional<int> cash = client.Missions->Redeem(*mission);
    GoodsItem reward = LootItem{LootID::Cash, cash.value_or(0)};
    if (cash)
        client.Profile->Exchange({}, reward);
    else
        client.Profile->Correct(reward);
    TellMissions(client, {mission});
}

}
