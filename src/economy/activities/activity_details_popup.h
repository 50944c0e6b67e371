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
    // A touch beside it counts only after the delay: results come by themselves, while the player may be touching.
    static ActivityDetailsPopup& Create(GameMenuContext& context, ActivityRef activity, float dismissDelay);
    Event<const std::vector<WidgetReward*>&> DismissEvent; // with what can fly to the HUD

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
