// A menu for testers. It opens the screens for rewards and catches without giving the player anything, and can hide the
// HUD for screenshots.
#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;

class DebugMenuView : public OrvelView {
public:
    static DebugMenuView& Create(GameMenuContext& context);

private:
    void ShowLevelUp(int level, bool isVIP);
    void ShowFishCaught();

    GameMenuContext* _context = nullptr;
};

}
