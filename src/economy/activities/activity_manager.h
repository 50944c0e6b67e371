// What the players of the room do together, or against each other, for a few minutes. The server decides all of it.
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

struct ActivityData {        // never changed, only replaced
    uint32_t InstanceID = 0; // its start, in seconds after midnight UTC
    ScheduledItem Scheduling;
    bool Finalized = false; // ranking and reward are final
    const ActivityConfig* Config = nullptr;
    const FishConfig* TargetFish = nullptr; // of those that want a certain one
    int TargetAmount = 0, Progress = 0;
    GoodsInventory Reward;
    tidewake::Leaderboard Leaderboard;

    std::string GetDescription(const LocalizationManager& texts) const;
    std::string FormatScore(int score) const;
    std::string FormatScoreForLeaderboard(int score) const;                              // a size with its grade
    int MyPosition() const { return Leaderboard.Me() ? Leaderboard.Me()->Position : 0; } // 0: not on the board
};
using ActivityRef = std::shared_ptr<const ActivityData>;

struct ActivityEvents {
    Event<const ActivityRef&> ActivityUpdatedEvent, ActivityStartedEvent, ActivityAlmostEndedEvent;
    Event<const ActivityRef&, const std::string&> ActivityNewLeaderEvent; // who leads now
};

class ActivityManager : public Component {
public:
    ActivityManager& Setup(GameContext& gameContext);
    ActivityEvents& Events() { return _events; }
    void OnActivityUpdate(const NetworkMessageActivityUpdate& message);

    const ActivityRef& GetActivity() const { return _activity; } // none before the server's first word
    const std::vector<ActivityRef>& GetActivities() const { return _activityCache; } // in the order of their coming
    bool IsActive() const;
    bool IsCoopTarget(uint16_t fishHashedId) const; // counts for what the room does together now

private:
    void SetActivity(ActivityRef activity);
    void CheckLeader();
    void MaybeTrack(Entity& entity); // marks the fish that are wanted
    void ForgetTargets();            // takes the marks away
    Task TimeTrackerCR();

    GameContext* _gameContext = nullptr;
    ActivityEvents _events;
    ActivityRef _activity;
    std::vector<ActivityRef> _activityCache;
    std::map<uint32_t, std::string> _activityLeaderCache;
    std::vector<Weak<FishEntityTracker>> _trackers;
    bool _hasSeenStart = false, _hasSeenEnding = false; // of the current one
    TaskHandle _timeTracker;
};

}
