#include "economy/activities/activity_manager.h"

#include "accounts_services/friends/social_manager.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/inline_sprites.h"
#include "common/game_date_time.h"
#include "common/localization.h"
#include "economy/leaderboards/leaderboard_manager.h"
#include "engine/scene.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fish/fish_entity_tracker.h"
#include "gamedata/fish_util.h"
#include "gamedata/game_databases.h"
#include "protocol/activity_messages.h"

namespace tidewake {

static constexpr double DAY = 86400;

std::string ActivityData::GetDescription(const LocalizationManager& texts) const {
    return texts.GetString(Config->DescID(), {TargetAmount, TargetFish ? texts.GetString(TargetFish->TitleId()) : ""});
}

std::string ActivityData::FormatScore(int score) const {
    switch (Config->ScoreType) {
    case ActivityScoreType::Coins:
    case ActivityScoreType::CoinsTotal: return std::to_string(score) + InlineSprites::Coin;
    case ActivityScoreType::Count: return std::to_string(score) + InlineSprites::FishRegular;
    case ActivityScoreType::Scale:
        return UnitUtil::GetFormattedLength(
            TargetFish ? TargetFish->GetLengthMeters(FishUtil::FishScaleIntToFloat(score)) : 0);
    case ActivityScoreType::None: break;
    }
    LogWarning("Leaderboard activity score type formatting not handled");
    return std::to_string(score);
}

std::string ActivityData::FormatScoreForLeaderboard(int score) const {
    if (Config->ScoreType != ActivityScoreType::Scale) return FormatScore(score);
    Rating rating = FishUtil::ComputeRatingFromFactor(FishUtil::FishScaleIntToFloat(score));
    return FormatText("{0} <size=+5>{1}</size>", {FormatScore(score), InlineSprites::FromRating(rating)});
}

ActivityManager& ActivityManager::Setup(GameContext& gameContext) {
    _gameContext = &gameContext;
    gameContext.EntityManager().Events().EntitySpawnedEvent.Join(*this, &ActivityManager::MaybeTrack);
    return *this;
}

void ActivityManager::OnActivityUpdate(const NetworkMessageActivityUpdate& message) {
    const ActivityConfig* config = _gameContext->Databases().ActivityDB().GetConfig(message.ActivityHashedID);
    if (!config) return LogWarning(FormatText("Unknown activity: {0}", {message.ActivityHashedID}));
    std::vector<std::string> uids;
    for (const ActivityEntry& entry : message.Leaderboard) uids.push_back(entry.UID);
    _gameContext->SocialManager().GetPublicUsers(uids); // requests unknown names early, before the ranking is shown

    DateTime now = _gameContext->Time().UtcNow(), midnight = now.Date();
    bool passesMidnight = message.EndTime < message.StartTime;
    if (passesMidnight && now.SecondsSince(midnight) < double(message.EndTime)) midnight = midnight.AddSeconds(-DAY);
    auto activity = std::make_shared<ActivityData>();
    activity->InstanceID = message.StartTime;
    activity->Scheduling = {midnight.AddSeconds(message.StartTime),
                            midnight.AddSeconds(double(message.EndTime) + (passesMidnight ? DAY : 0))};
    activity->Finalized = message.Finalized;
    activity->Config = config;
    activity->TargetFish = _gameContext->Databases().FishDB().GetConfigByHashedId(message.TargetFishHashedID);
    activity->TargetAmount = message.TargetAmount;
    activity->Progress = message.Progress;
    activity->Reward = message.Reward;
    Leaderboard& board = activity->Leaderboard;
    board.Handle = {std::to_string(message.StartTime), LeaderboardScope::Global};
    board.NbTotalEntries = int(message.Leaderboard.size());
    board.LastUpdateTimestamp = Scene().Time().Real;
    for (const ActivityEntry& entry : message.Leaderboard)
        board.Entries.push_back(
            {entry.UID, int(board.Entries.size()) + 1, entry.Score, entry.UID == _gameContext->PlayerUID()});
    _gameContext->LeaderboardManager().StoreLeaderboard(board);
    SetActivity(std::move(activity));
}

void ActivityManager::SetActivity(ActivityRef activity) {
    if (!_activity || _activity->InstanceID != activity->InstanceID) {
        _hasSeenStart = _hasSeenEnding = false;
        ForgetTargets();
    }
    _activity = std::move(activity);
    auto known = std::ranges::find(_activityCache, _activity->InstanceID, [](auto& a) { return a->InstanceID; });
    known == _activityCache.end() ? _activityCache.push_back(_activity) : void(*known = _activity);
    _events.ActivityUpdatedEvent.Raise(_activity);
    CheckLeader();
    if (!_timeTracker) Start(_timeTracker, TimeTrackerCR());
}

void ActivityManager::CheckLeader() {
    std::string leader = _activity->Leaderboard.GetBestPositionUserID();
    if (leader.empty()) return;
    std::string before = std::exchange(_activityLeaderCache[_activity->InstanceID], leader);
    if (!before.empty() && before != leader) _events.ActivityNewLeaderEvent.Raise(_activity, leader);
}

bool ActivityManager::IsActive() const {
    return _activity && _activity->Scheduling.IsActive(_gameContext->Time().UtcNow());
}

Task ActivityManager::TimeTrackerCR() {
    constexpr int64_t ALMOST = 30; // seconds before the end
    co_await NextFrame();
    for (;; co_await Seconds(0.5f)) {
        if (!IsActive()) {
            ForgetTargets();
            continue;
        }
        if (!std::exchange(_hasSeenStart, true)) {
            _events.ActivityStartedEvent.Raise(_activity);
            for (FishEntity* fish : _gameContext->EntityManager().GetEntitiesByType<FishEntity>()) MaybeTrack(*fish);
        }
        double left = _activity->Scheduling.EndDate.SecondsSince(_gameContext->Time().UtcNow());
        if (RoundToWhole(left) <= ALMOST && !std::exchange(_hasSeenEnding, true))
            _events.ActivityAlmostEndedEvent.Raise(_activity);
    }
}

void ActivityManager::MaybeTrack(Entity& entity) {
    auto* fish = dynamic_cast<FishEntity*>(&entity);
    if (!fish || !IsActive() || !_activity->Config->SpecificFish || !_activity->TargetFish) return;
    if (fish->Config().HashedId() != _activity->TargetFish->HashedId()) return;
    _trackers.emplace_back(
        NewChild<FishEntityTracker>(*this).Setup(*fish, {0, 1, 0}, 2, "Icons/iconFishIndicatorPrefab"));
}

void ActivityManager::ForgetTargets() {
    for (auto& tracker : _trackers)
        if (tracker.Live()) tracker->Object().Destroy();
    _trackers.clear();
}

bool ActivityManager::IsCoopTarget(uint16_t fishHashedId) const {
    if (!IsActive() || !_activity->Config->IsCoop) return false;
    return !_activity->Config->SpecificFish ||
           (_activity->TargetFish && _activity->TargetFish->HashedId() == fishHashedId);
}

}
