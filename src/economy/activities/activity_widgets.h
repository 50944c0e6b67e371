// The strips that tell of activities beside the sea: the one that is on, and the next one with the weather until then.
#pragma once

#include "economy/activities/activity_manager.h"
#include "gamedata/product_database.h"
#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_meter.h"

namespace tidewake {

class GameMenuContext;
class WidgetTimer;

class ActivityCoopMeter : public OrvelWidget { // how far the room has come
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
    void RefreshActivityInfo(const ActivityRef& activity); // when it is about the same one

private:
    void ShowPrize();
    void ShowLeaders();
    OrvelWidget& CreateEntry(const LeaderboardEntry& entry);

    GameMenuContext* _context = nullptr;
    ActivityRef _activity;
    OrvelWidget *_rewardHolder = nullptr, *_leaderboardHolder = nullptr;
    WidgetTimer* _timer = nullptr;
    ActivityCoopMeter* _coopMeter = nullptr;
};

struct ActivityPanelUpcomingView { // with a product, when there is one
    static OrvelWidget& Create(GameMenuContext& context, const ActivityData& activity, const ProductConfig* product,
                               std::function<void()> onProductClicked);
};

// The fish that is wanted, with its rarity, or a picture of what counts
OrvelWidget& CreateActivityGoal(const ActivityData& activity);

}
