#include "economy/missions/mission_manager.h"

#include "app/session/client_context.h"
#include "common/text_format.h"
#include "protocol/activity_messages.h"

namespace tidewake {

void MissionManager::Sync() { _client.SendMissionStateRequest({}); }

Mission* MissionManager::Get(uint16_t missionID) {
    for (auto& mission : _missions)
        if (mission->Config.HashedID() == missionID) return mission.get();
    if (const MissionConfig* config = _missionDB.GetConfigByHashedId(missionID))
        return _missions.emplace_back(std::make_unique<Mission>(*config)).get();
    LogError(FormatText("Invalid missionID: {0}", {missionID}));
    return nullptr;
}

std::vector<Mission*> MissionManager::GetMissions() {
    std::vector<Mission*> sorted;
    for (auto& mission : _missions)
        if (!mission->IsOver()) sorted.push_back(mission.get());
    std::ranges::stable_sort(sorted, {}, [](const Mission* mission) { return mission->Config.Rank; });
    return sorted;
}

int MissionManager::GetRedeemableCount() const {
    return int(std::ranges::count_if(_missions, [](auto& mission) { return mission->IsRedeemable(); }));
}

Mission* MissionManager::GetRedeemable() const {
    auto found = std::ranges::find_if(_missions, [](auto& mission) { return mission->IsRedeemable(); });
    return found == _missions.end() ? nullptr : found->get();
}

void MissionManager::Redeem(Mission& mission) {
    if (!mission.IsRedeemable()) return;
    ++mission.RedeemedLevel;
    _client.SendMissionActionRequest(mission.Config.HashedID(), MissionAction::Redeem);
    MissionsUpdatedEvent.Raise({&mission});
}

void MissionManager::OnMissionStateUpdate(const NetworkMessageMissionStateUpdate& message) {
    std::vector<Mission*> changed;
    for (const NetworkMissionStateData& state : message.MissionsState)
        if (Mission* mission = Get(state.ID)) {
            mission->RedeemedLevel = state.RedeemedLevel;
            mission->Data = state.Data;
            changed.push_back(mission);
        }
    MissionsUpdatedEvent.Raise(changed);
}

}
