// Puts the HUD together: opens what its buttons lead to, and shows what happens to the player meanwhile.
#pragma once

#include "hud/game_hud_view.h"

namespace tidewake {

class GameContext;

class GameHudController : public Component {
public:
    GameHudController& Setup(GameMenuContext& context);
    GameHudView& View() const { return *_view; }

private:
    void ConnectButtons(GameMenuContext& context);
    void ShowChanges(GameContext& game);

    GameHudView* _view = nullptr;
};

}
