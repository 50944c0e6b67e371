// A popup with the details of one activity: its rules while it runs, and later the final ranking and the player's
// reward.
#pragma once

#include "economy/activities/activity_manager.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class OrvelLayout;
class WidgetPopup;
class WidgetReward;

class ActivityDetailsPopup : public OrvelView {
public:
    // A touch outside closes the popup, but only once dismissDelay seconds have passed: results open by themselves,
    // while the player may be touching the screen.
    static ActivityDetailsPopup& Create(GameMenuContext& context, ActivityRef activity, float dismissDelay);
    // Passes the rewards that the popup shows, so that they can fly to the HUD.
    Event<const std::vector<WidgetReward*>&> DismissEvent;

private:
    void CreateLayout();
    void AddReward();
    void Dismiss() { DismissEvent.Raise(_widgetsToBeAnimated); }

    GameMenuContext* _context = nullptr;
    ActivityRef _activity;
    WidgetPopup* _popup = nullptr;
    OrvelLayout* _layout = nullptr;
    std::vector<WidgetReward*> _widgetsToBeAnimated;
};

}
