// Moves the strips of activities in and out, and shows how each ended.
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
    // In some game modes there are no chest slots.
    ActivityPanelController& Setup(GameMenuContext& context, OrvelPivot& pivot, ChestSlotsController* chestSlots);

private:
    void RefreshActivityInfo(const ActivityRef& activity);
    void OnActivityFinalized();
    bool MustShowFinalResults() const; // only to those who took part
    void ShowPanel(uint32_t instance);
    void HidePanel();
    void ShowUpcomingPanel();
    void HideUpcomingPanel();
    void ShowDetailsPopup(float dismissDelay);
    void OnDetailsPopupDismiss(const std::vector<WidgetReward*>& rewardWidgets);

    struct Movement { // one after another
        float From = 0, To = 0;
        std::function<void()> OnStart, OnEnd;
    };
    void Move(Movement movement);
    void PlayNext();

    GameMenuContext* _context = nullptr;
    OrvelPivot* _pivot = nullptr;
    ChestSlotsController* _chestSlots = nullptr;
    ActivityRef _activity; // that the player is being told of
    std::optional<uint32_t> _seenResults;
    std::map<uint32_t, ActivityPanelView*> _panelWidgets;
    ActivityPanelView* _panelWidget = nullptr; // that is shown
    OrvelWidget* _panelUpcomingWidget = nullptr;
    Weak<ActivityDetailsPopup> _detailsPopup;
    std::deque<Movement> _animationQueue;
};

}
