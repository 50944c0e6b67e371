// Presents a place that has just opened, with the way there.
#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
struct GameStageConfig;

class NewLocationUnlockedView : public OrvelView {
public:
    static void ShowWhenReady(GameMenuContext& context, const GameStageConfig& gameStage);
    bool HandleFinger(const FingerRef& finger) override; // a touch beside it closes it, but for tutorials

private:
    static NewLocationUnlockedView& Create(GameMenuContext& context, const GameStageConfig& gameStage);

    OrvelWidget* _frameLayout = nullptr;
    double _menuOpenedAtTime = 0; // game time
    bool _isTutorial = false, _isLeaving = false;
};

}
