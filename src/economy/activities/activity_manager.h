// Activities: for a few minutes, the players of a room work towards a common goal or compete with each other. The
// server runs them.
#pragma once

#include "economy/leaderboards/leaderboard.h"
#include "engine/component.h"
#include "engine/event.h"
#include "gamedata/activity_database.h"
#include "gamedata/fish_database.h"
#include "gamedata/scheduled_item.h"
#include "model/goods_inventory.h"

#include <map>

namespace tidewake {

class Entity;
class FishEntityTracker;
class GameContext;
class LocalizationManager;
struct NetworkMessageActivityUpdate;

struct ActivityData {        // never modified: an update creates a new object
    uint32_t InstanceID = 0; // the start time, in seconds after midnight UTC
    ScheduledItem Scheduling;
    bool Finalized = false; // ranking and reward are final
    const ActivityConfig* Config = nullptr;
    const FishConfig* TargetFish = nullptr; // null unless the activity is about one species
    int TargetAmount = 0, Progress = 0;
    GoodsInventory Reward;
    tidewake::Leaderboard Leaderboard;

    std::string GetDescription(const LocalizationManager& texts) const;
    std::string FormatScore(int score) const;
    // Like FormatScore, but adds the rating (D, C, B, A or S) if the score is a fish size.
    std::string FormatScoreForLeaderboard(int score) const;
    int MyPosition() const { return Leaderboard.Me() ? Leaderboard.Me()->Position : 0; } // 0: not on the board
};
using ActivityRef = std::shared_ptr<const ActivityData>;

struct ActivityEvents {
    Event<const ActivityRef&> ActivityUpdatedEvent, ActivityStartedEvent, ActivityAlmostEndedEvent;
    Event<const ActivityRef&, const std::string&> ActivityNewLeaderEvent; // also passes the new leader's user ID
};

class ActivityManager : public Component {
public:
    ActivityManager& Setup(GameContext& gameContext);
    ActivityEvents& Events() { return _events; }
    void OnActivityUpdate(const NetworkMessageActivityUpdate& message);

    const ActivityRef& GetActivity() const { return _activity; } // null until the server has sent one
    // All activities received so far, oldest first
    const std::vector<ActivityRef>& GetActivities() const { return _activityCache; }
    bool IsActive() const;
    bool IsCoopTarget(uint16_t fishHashedId) const; // true if this species counts towards the current common goal

private:
    void SetActivity(ActivityRef activity);
    void CheckLeader();
    void MaybeTrack(Entity& entity); // marks the entity if it is a fish that the activity asks for
    void ForgetTargets();            // removes all markers
    Task TimeTrackerCR();

    GameContext* _gameContext = nullptr;
    ActivityEvents _events;
    ActivityRef _activity;
    std::vector<ActivityRef> _activityCache;
    std::map<uint32_t, std::string> _activityLeaderCache;
    std::vector<Weak<FishEntityTracker>> _trackers;
    // Whether the start and the last 30 seconds of _activity have been announced
    bool _hasSeenStart = false, _hasSeenEnding = false;
    TaskHandle _timeTracker;
};

}
