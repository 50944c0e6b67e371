#include "economy/activities/activity_panel_controller.h"

#include "app/session/game_context.h"
#include "common/game_date_time.h"
#include "economy/activities/activity_details_popup.h"
#include "economy/chests/chest_slots_controller.h"
#include "economy/shop/shop_menu_controller.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "rewards_inventory/rewards/widget_reward.h"
#include "ui/orvel_extension.h"

namespace tidewake {

ActivityPanelController& ActivityPanelController::Setup(GameMenuContext& context, OrvelPivot& pivot,
                                                        ChestSlotsController* chestSlots) {
    _context = &context;
    _pivot = &pivot;
    _chestSlots = chestSlots;
    ActivityManager& manager = context.Game().ActivityManager();
    manager.Events().ActivityStartedEvent.Join(*this, &ActivityPanelController::RefreshActivityInfo);
    manager.Events().ActivityUpdatedEvent.Join(*this, &ActivityPanelController::RefreshActivityInfo);
    RefreshActivityInfo(manager.GetActivity());
    return *this;
}

void ActivityPanelController::RefreshActivityInfo(const ActivityRef& activity) {
    if (!activity) return;
    ActivityPanelView*& panel = _panelWidgets[activity->InstanceID];
    if (!panel) {
        panel = &_pivot->Add(ActivityPanelView::Create(*_context, activity));
        panel->SetVisible(false);
        panel->AddCallback([this] { ShowDetailsPopup(0); });
    }
    panel->RefreshActivityInfo(activity);
    if (activity->Finalized && activity->InstanceID == _seenResults) return;
    // Keep the finished activity until the player has seen its results.
    if (_activity && _activity->Finalized && MustShowFinalResults()) return;
    _activity = activity;
    if (activity->Finalized) return OnActivityFinalized();
    if (_panelWidget) return;
    activity->Scheduling.IsStarted(_context->Game().Time().UtcNow()) ? ShowPanel(activity->InstanceID)
                                                                     : ShowUpcomingPanel();
}

bool ActivityPanelController::MustShowFinalResults() const { return _activity->MyPosition() > 0; }

void ActivityPanelController::OnActivityFinalized() {
    if (!MustShowFinalResults()) return HidePanel();
    // The chest slots don't show the won chest until the player has seen the results.
    if (_chestSlots && !_activity->Reward.IsEmpty()) _chestSlots->LockChestSlots();
    constexpr float OutsideTapDismissDelaySec = 0.75f;
    if (_detailsPopup.Live()) return;
    // Before this action runs, the player may already have seen the results in the details popup. In that case,
    // _activity is null or a newer activity.
    _context->DoAfterRewards([this] { // otherwise, the results would cover the photo of a catch while it flies away
        if (_activity && _activity->Finalized) ShowDetailsPopup(OutsideTapDismissDelaySec);
    });
}

void ActivityPanelController::Move(Movement movement) {
    _animationQueue.push_back(std::move(movement));
    if (_animationQueue.size() == 1) PlayNext();
}

void ActivityPanelController::PlayNext() {
    float width = _context->Canvas().Camera().ScreenWidth();
    const Movement& now = _animationQueue.front();
    if (now.OnStart) now.OnStart();
    _pivot->SetOffset({now.From * width, 0, 0});
    DOOffset(*_pivot, {now.To * width, 0, 0}, 0.2f).Then([this] {
        auto end = std::move(_animationQueue.front().OnEnd);
        _animationQueue.pop_front();
        if (!_animationQueue.empty()) PlayNext();
        if (end) end();
    });
}

void ActivityPanelController::ShowPanel(uint32_t instance) {
    HideUpcomingPanel();
    _panelWidget = _panelWidgets[instance];
    Move({-1, 0, [panel = _panelWidget] { panel->SetVisible(true); }, {}});
}

void ActivityPanelController::HidePanel() {
    if (!_panelWidget) return;
    // Forget the panel before it slides out, so that an update during the animation creates a new panel.
    _panelWidgets.erase(_panelWidget->InstanceID());
    Move({0, 1, {}, [this, panel = std::exchange(_panelWidget, nullptr)] {
              panel->Destroy();
              ShowUpcomingPanel();
          }});
}

void ActivityPanelController::ShowUpcomingPanel() {
    GameContext& game = _context->Game();
    const ActivityRef& next = game.ActivityManager().GetActivity();
    if (_panelUpcomingWidget || _panelWidget || !next || next->Scheduling.IsStarted(game.Time().UtcNow())) return;
    std::string productID = game.Databases().KeyValueDB().Get(KeyValue::UpcomingActivityProductId, "");
    const ProductConfig* product = productID.empty() ? nullptr : game.Databases().ProductDB().GetConfig(productID);
    auto& panel = ActivityPanelUpcomingView::Create(*_context, *next, product, [this, product] {
        if (_context->Shop().AcceptsPurchases()) _context->Shop().BuyProduct(*product);
    });
    _panelUpcomingWidget = &_pivot->Add(panel);
    panel.SetVisible(false);
    Move({-1, 0, [&panel] { panel.SetVisible(true); }, {}});
}

void ActivityPanelController::HideUpcomingPanel() {
    if (OrvelWidget* panel = std::exchange(_panelUpcomingWidget, nullptr))
        Move({0, 1, {}, [panel] { panel->Destroy(); }});
}

void ActivityPanelController::ShowDetailsPopup(float dismissDelay) {
    if (!_activity || _detailsPopup.Live()) return;
    if (_chestSlots) _chestSlots->LockChestSlots();
    auto& popup = ActivityDetailsPopup::Create(*_context, _activity, dismissDelay);
    popup.DismissEvent.Join(*this, &ActivityPanelController::OnDetailsPopupDismiss);
    _detailsPopup = popup;
    _context->Canvas().Push(popup);
}

void ActivityPanelController::OnDetailsPopupDismiss(const std::vector<WidgetReward*>& rewardWidgets) {
    std::vector<WidgetReward*> chests;
    for (WidgetReward* reward : rewardWidgets)
        if (reward->Reward.GoodsType == GoodsType::Chest) chests.push_back(reward);
    if (_chestSlots) {
        for (WidgetReward* chest : chests) _chestSlots->OnChestReceived(*chest);
        if (chests.empty()) _chestSlots->UnlockChestSlots();
    }
    _context->Canvas().Close(*_detailsPopup);
    _detailsPopup = {};
    if (!_activity->Finalized) return;
    _seenResults = _activity->InstanceID;
    _activity = nullptr;
    HidePanel();
    for (const ActivityRef& other : std::vector(_context->Game().ActivityManager().GetActivities()))
        if (!other->Finalized && other->Scheduling.IsStarted(_context->Game().Time().UtcNow()))
            RefreshActivityInfo(other);
}

}
