// All about one activity: its rules while it runs, and then who won and what the player gets.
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
    Event<const std::vector<WidgetReward*>&> DismissEvent; // passes the rewards on the popup, which can fly to the HUD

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
