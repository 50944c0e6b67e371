// Missions: goals in tiers. The server counts the progress, and the player claims a reward for each tier that is
// reached.
#pragma once

#include "engine/event.h"
#include "engine/tracked.h"
#include "gamedata/mission_database.h"
#include "model/goods_item.h"

#include <map>

namespace tidewake {

class ClientContext;
struct NetworkMessageMissionStateUpdate;

class Mission {
public:
    explicit Mission(const MissionConfig& config) : Config(config) {}
    const MissionConfig& Config;
    int RedeemedLevel = 0; // number of tiers whose reward has been claimed
    int Data = 0;          // progress so far, compared with Config.Tiers

    bool IsMaxed() const { return RedeemedLevel >= int(Config.Tiers.size()); }
    // True for a daily mission of an earlier day: the server reports it as completed, but without progress.
    bool IsOver() const { return IsMaxed() && !Data; }
    bool IsRedeemable() const { return !IsMaxed() && Data >= GetNextTarget(); }
    int GetNextTarget() const { return IsMaxed() ? 0 : Config.Tiers[size_t(RedeemedLevel)]; }
    GoodsItem NextRedeemReward() const {
        bool pays = RedeemedLevel < int(Config.CashReward.size());
        return LootItem{LootID::Cash, pays ? Config.CashReward[size_t(RedeemedLevel)] : 0};
    }
};

class MissionManager : public Tracked {
public:
    MissionManager(ClientContext& client, const MissionDatabase& missionDB) : _client(client), _missionDB(missionDB) {}
    Event<const std::vector<Mission*>&> MissionsUpdatedEvent; // the missions that have changed

    void Sync();                         // requests the state of all missions
    Mission* Get(uint16_t missionID);    // null, and an error is logged, if there is no such mission
    std::vector<Mission*> GetMissions(); // in display order, without daily missions of earlier days
    int GetRedeemableCount() const;
    Mission* GetRedeemable() const; // the first mission with a reward to claim, or null
    void Redeem(Mission& mission);
    void OnMissionStateUpdate(const NetworkMessageMissionStateUpdate& message);

private:
    ClientContext& _client;
    const MissionDatabase& _missionDB;
    std::vector<std::unique_ptr<Mission>> _missions; // in order of arrival
};

}
