#include "server/game/mission_tracker.h"

#include "common/collections.h"

namespace tidewake::server {

bool MissionEvent::CountsFor(const MissionConfig& mission) const {
    bool isGoodEnough = mission.Rating == Rating::None || (Rating != Rating::None && Rating >= mission.Rating);
    bool isOfElement =
        mission.AnyElement ? Element != Element::None : mission.Element == Element::None || Element == mission.Element;
    return mission.Objective == Objective && Rarity >= mission.Rarity && isGoodEnough && isOfElement &&
           (IsPremium || !mission.IsPremium) && Multiplier >= mission.Multiplier &&
           (mission.ChestID.empty() || Chest == CRC::CRC16(mission.ChestID));
}

MissionTracker::MissionTracker(const ServerData& data, const Profile& profile, std::string uid,
                               const GameStageConfig& stage, int64_t day)
    : _data(data)
    , _profile(profile)
    , _uid(std::move(uid))
    , _stage(stage) {
    for (const MissionConfig& mission : _data.Tables.MissionDB().GetConfigs())
        if (mission.GameModeID == _stage.GameModeID && mission.Kind != MissionKind::Daily) _states[&mission];
    BeginDay(day);
    for (auto& row :
         _data.Store.Select("SELECT mission, redeemed, progress FROM missions WHERE uid = ? AND day = 0", {_uid}))
        if (auto known = _states.find(_data.Tables.MissionDB().GetConfigByHashedId(uint16_t(row.Number(0))));
            known != _states.end())
            known->second = {int(row.Number(1)), int(row.Number(2))};
}

MissionTracker::Missions MissionTracker::BeginDay(int64_t day) {
    if (std::exchange(_day, day) == day) return {};
    Missions changed = std::exchange(_today, {});
    // Yesterday's missions are over. Recall brings back those whose reward is still unclaimed.
    for (const MissionConfig* mission : changed) _states[mission] = {.Redeemed = int(mission->Tiers.size())};
    _data.Store.InTransaction([&] { // one transaction, or a power cut could lose unclaimed rewards
        if (Missions earlier = Recall(); _today.empty() || !earlier.empty()) Draw(earlier);
    });
    changed.insert(changed.end(), _today.begin(), _today.end());
    return changed;
}

static bool IsReached(const MissionConfig& mission, MissionTracker::State state) {
    auto tier = size_t(state.Redeemed);
    return tier < mission.Tiers.size() && state.Progress >= mission.Tiers[tier];
}

// Loads today's missions. Missions from other days become today's if their reward is still unclaimed, and are deleted
// otherwise. Returns all missions from other days, so that Draw doesn't choose them again.
MissionTracker::Missions MissionTracker::Recall() {
    Missions earlier;
    for (auto& row : _data.Store.Select(
             "SELECT mission, day, redeemed, progress FROM missions WHERE uid = ? AND day > 0", {_uid})) {
        auto* mission = _data.Tables.MissionDB().GetConfigByHashedId(uint16_t(row.Number(0)));
        if (!mission || mission->GameModeID != _stage.GameModeID) continue;
        State state{int(row.Number(2)), int(row.Number(3))};
        if (row.Number(1) != _day) {
            earlier.push_back(mission);
            _data.Store.Change("DELETE FROM missions WHERE uid = ? AND mission = ? AND day = ?",
                               {_uid, mission->HashedID(), row.Number(1)});
            if (!IsReached(*mission, state)) continue;
        }
        _today.push_back(mission);
        _states[mission] = state;
        Save(*mission);
    }
    return earlier;
}

// Chooses new random missions for today. Each has a different objective, and none is among the earlier missions.
void MissionTracker::Draw(const Missions& earlier) {
    Missions choice, drawn;
    int level = _data.Tables.PlayerLevelDB().GetLevel(_stage.GameModeID, _profile.Xp());
    for (const ServerRules::DailyMission& daily : _data.Rules.DailyMissions) {
        const MissionConfig* mission = _data.Tables.MissionDB().GetConfig(daily.MissionID);
        if (level >= daily.LevelMin && level <= daily.LevelMax && mission->GameModeID == _stage.GameModeID &&
            IsWithinReach(*mission) && LivesHere(*mission) && std::ranges::find(earlier, mission) == earlier.end())
            choice.push_back(mission);
    }
    ListExtension::Shuffle(choice);
    for (const MissionConfig* mission : choice) {
        bool isNew = std::ranges::find(drawn, mission->Objective, &MissionConfig::Objective) == drawn.end();
        if (int(drawn.size()) >= _data.Rules.MissionsADay || !isNew) continue;
        drawn.push_back(mission);
        _states[mission] = {};
        Save(*mission);
    }
    _today.insert(_today.end(), drawn.begin(), drawn.end());
}

// Gear that stuns or hits critically comes late in the game. Players without any get no missions that need it.
bool MissionTracker::IsWithinReach(const MissionConfig& mission) const {
    switch (mission.Objective) {
    case MissionObjective::CritFish: return _profile.OwnsGearWith(FishingAttribute::CriticalHit);
    case MissionObjective::StunFish: return _profile.OwnsGearWith(FishingAttribute::CritStun);
    default: return true;
    }
}

bool MissionTracker::LivesHere(const MissionConfig& mission) const {
    using enum MissionObjective;
    if (mission.Objective != CatchFish && mission.Objective != SellFish) return true;
    bool isSpecial = mission.AnyElement || mission.Element != Element::None;
    auto isWanted = [&](const FishConfig* fish) {
        return fish->SpecialFish() == isSpecial && fish->Rarity >= mission.Rarity &&
               (mission.Element == Element::None || fish->Element == mission.Element);
    };
    const FishFilterConfig* filter = _data.Tables.FishFilterDB().GetConfig(_stage.FishFilterID);
    return filter && std::ranges::any_of(_data.Tables.FishDB().GetConfigsForFishIDs(filter->FishIDs), isWanted);
}

MissionTracker::Missions MissionTracker::Open() const {
    Missions open = _today;
    for (auto& [mission, state] : _states)
        if (mission->Kind != MissionKind::Daily && (state.Progress || IsWithinReach(*mission))) open.push_back(mission);
    return open;
}

MissionTracker::State MissionTracker::Of(const MissionConfig& mission) const {
    auto known = _states.find(&mission);
    return known == _states.end() ? State() : known->second;
}

MissionTracker::Missions MissionTracker::Count(const MissionEvent& event) {
    Missions reached;
    for (const MissionConfig* mission : Open())
        if (event.CountsFor(*mission) && SetProgress(*mission, _states[mission].Progress + event.Amount))
            reached.push_back(mission);
    return reached;
}

MissionTracker::Missions MissionTracker::Measure() {
    Missions reached;
    for (const MissionConfig* mission : Open()) {
        int there = 0;
        if (mission->Objective == MissionObjective::FisherScore) there = _profile.FisherScore();
        if (mission->Objective == MissionObjective::AddFriends)
            there = int(_data.Store.Select("SELECT COUNT(*) FROM friends WHERE uid = ?", {_uid})[0].Number(0));
        if (there > _states[mission].Progress && SetProgress(*mission, there)) reached.push_back(mission);
    }
    return reached;
}

bool MissionTracker::SetProgress(const MissionConfig& mission, int progress) {
    State& state = _states[&mission];
    bool wasReached = IsReached(mission, state);
    state.Progress = progress;
    Save(mission);
    return IsReached(mission, state) && !wasReached;
}

std::optional<int> MissionTracker::Redeem(const MissionConfig& mission) {
    auto known = _states.find(&mission);
    if (known == _states.end() || !IsReached(mission, known->second)) return {};
    auto tier = size_t(known->second.Redeemed++);
    Save(mission);
    return tier < mission.CashReward.size() ? mission.CashReward[tier] : 0;
}

void MissionTracker::Save(const MissionConfig& mission) {
    State state = Of(mission);
    _data.Store.Change(
        "INSERT INTO missions (uid, mission, day, redeemed, progress) VALUES (?, ?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET redeemed = excluded.redeemed, progress = excluded.progress",
        {_uid, mission.HashedID(), mission.Kind == MissionKind::Daily ? _day : 0, state.Redeemed, state.Progress});
}

}
