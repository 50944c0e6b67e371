// Slides the HUD's activity panels in and out, and shows the results to players who took part.
#pragma once

#include "economy/activities/activity_widgets.h"
#include "ui/orvel_pivot.h"

#include <deque>

namespace tidewake {

class ActivityDetailsPopup;
class ChestSlotsController;
class WidgetReward;

class ActivityPanelController : public Component {
public:
    // chestSlots is null in game modes without chest slots.
    ActivityPanelController& Setup(GameMenuContext& context, OrvelPivot& pivot, ChestSlotsController* chestSlots);

private:
    void RefreshActivityInfo(const ActivityRef& activity);
    void OnActivityFinalized();
    bool MustShowFinalResults() const; // true if the player is on the activity's leaderboard
    void ShowPanel(uint32_t instance);
    void HidePanel();
    void ShowUpcomingPanel();
    void HideUpcomingPanel();
    void ShowDetailsPopup(float dismissDelay);
    void OnDetailsPopupDismiss(const std::vector<WidgetReward*>& rewardWidgets);

    struct Movement { // a queued slide of the panels; From and To are in screen widths
        float From = 0, To = 0;
        std::function<void()> OnStart, OnEnd;
    };
    void Move(Movement movement);
    void PlayNext();

    GameMenuContext* _context = nullptr;
    OrvelPivot* _pivot = nullptr;
    ChestSlotsController* _chestSlots = nullptr;
    ActivityRef _activity; // the activity that the panel and the details popup show
    std::optional<uint32_t> _seenResults;
    std::map<uint32_t, ActivityPanelView*> _panelWidgets;
    ActivityPanelView* _panelWidget = nullptr; // the panel that is visible; null if there is none
    OrvelWidget* _panelUpcomingWidget = nullptr;
    Weak<ActivityDetailsPopup> _detailsPopup;
    std::deque<Movement> _animationQueue;
};

}
