// Presents a place that has just opened, with the way there.
#pragma once

#include "gamedata/game_mode_database.h"
#include "gamedata/game_stage_database.h"
#include "ui/orvel_button.h"
#include "ui/orvel_view.h"

namespace tidewake {

class NewLocationUnlockedView : public OrvelView {
public:
    static NewLocationUnlockedView& Create(OrvelCanvas& canvas, const GameModeConfig& gameMode,
                                           const GameStageConfig& gameStage);
    OrvelButton* GoToLocationButton = nullptr;
    bool HandleFinger(const FingerRef& finger) override; // a touch beside it closes it, but for tutorials

private:
    OrvelWidget* _frameLayout = nullptr;
    double _menuOpenedAtTime = 0; // game time
    bool _isTutorial = false;
};

}
