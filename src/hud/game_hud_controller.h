// Creates the HUD, connects its buttons with the menus that they open, and updates it when something changes.
#pragma once

#include "hud/game_hud_view.h"

namespace tidewake {

class GameContext;
class ToastNotificationController;

class GameHudController : public Component {
public:
    GameHudController& Setup(GameMenuContext& context);
    GameHudView& View() const { return *_view; }
    ToastNotificationController& Toasts() const { return *_toasts; }

private:
    void ConnectButtons(GameMenuContext& context);
    void ShowChanges(GameContext& game);

    GameHudView* _view = nullptr;
    ToastNotificationController* _toasts = nullptr;
};

}
