// For testers: shows rewards and catches without having them, and hides the HUD for clean pictures.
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
