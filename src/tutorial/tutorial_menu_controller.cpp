#include "tutorial/tutorial_menu_controller.h"

#include "app/session/game_context.h"
#include "app/shell/system_context.h"
#include "economy/reward_queue/reward_manager.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"

namespace tidewake {

TutorialMenuController& TutorialMenuController::Setup(TutorialID id, TutorialMenuContext& layer) {
    _id = id;
    _layer = &layer;
    RegisterEvents();
    return *this;
}

GameContext& TutorialMenuController::Game() const { return Menus().Game(); }
bool TutorialMenuController::IsHudOnTop() const { return Menus().Canvas().Peek() == &Menus().HudView(); }

void TutorialMenuController::Push(OrvelView& view) {
    _view = view;
    _layer->Canvas().Push(view);
}

void TutorialMenuController::ShowLater(std::function<OrvelView*()> create) { Start(_showView, ShowCR(create)); }

// If the player is neither fishing nor in a menu, first waits until all rewards have been shown, because their screens
// would cover the tutorial. Also waits until no request is pending that may end the session, such as the reconnect
// after a change of gear.
Task TutorialMenuController::ShowCR(std::function<OrvelView*()> create) {
    co_await Seconds(0.25f);
    co_await Until{[this] {
        return !Menus().IsReady() || (Game().RewardManager().IsIdle() && !Menus().System().MayLeaveSession());
    }};
    OrvelView* view = create();
    view ? Push(*view) : Hide();
}

void TutorialMenuController::HideView() {
    _showView.Stop();
    if (_view.Live()) _layer->Canvas().Close(*_view);
    _view = {};
}

}
