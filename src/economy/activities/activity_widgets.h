// HUD panels about activities: one for the current activity, and one for the next, with the weather forecast.
#pragma once

#include "economy/activities/activity_manager.h"
#include "gamedata/product_database.h"
#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_meter.h"

namespace tidewake {

class GameMenuContext;
class WidgetTimer;

class ActivityCoopMeter : public OrvelWidget { // the room's progress towards a common goal
public:
    static ActivityCoopMeter& Create(const ActivityData& activity);
    void UpdateValue(const ActivityData& activity);

private:
    OrvelMeter* _meter = nullptr;
    OrvelLabel* _progressLabel = nullptr;
};

class ActivityPanelView : public OrvelButton {
public:
    static ActivityPanelView& Create(GameMenuContext& context, ActivityRef activity);
    uint32_t InstanceID() const { return _activity->InstanceID; }
    void RefreshActivityInfo(const ActivityRef& activity); // does nothing if this panel shows another activity

private:
    void ShowPrize();
    void AddLeaderboardHolder();
    void ShowLeaders();
    OrvelWidget& CreateEntry(const LeaderboardEntry& entry);

    GameMenuContext* _context = nullptr;
    ActivityRef _activity;
    OrvelWidget *_rows = nullptr, *_rewardHolder = nullptr;
    OrvelWidget* _leaderboardHolder = nullptr; // null while nobody is ranked
    WidgetTimer* _timer = nullptr;
    ActivityCoopMeter* _coopMeter = nullptr;
};

struct ActivityPanelUpcomingView { // shows the next activity and, unless product is null, a button to buy the product
    static OrvelWidget& Create(GameMenuContext& context, const ActivityData& activity, const ProductConfig* product,
                               std::function<void()> onProductClicked);
};

// Creates a picture of the goal: the wanted fish with its rarity, or an icon if any fish counts.
OrvelWidget& CreateActivityGoal(const ActivityData& activity);

}
