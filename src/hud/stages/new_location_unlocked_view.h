// Presents a stage that has just been unlocked, with a button to go there.
#pragma once

#include "engine/motion/tween.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameDatabases;
class GameMenuContext;
class OrvelIcon;
struct GameStageConfig;

class NewLocationUnlockedView : public OrvelView {
public:
    static void ShowWhenReady(GameMenuContext& context, const GameStageConfig& gameStage);
    bool HandleFinger(const FingerRef& finger) override; // except in tutorials, a touch outside closes the view

protected:
    void OnStart() override;

private:
    static NewLocationUnlockedView& Create(GameMenuContext& context, const GameStageConfig& gameStage);
    void AddFish(const GameDatabases& databases, const GameStageConfig& gameStage);
    void AddPicture(const GameStageConfig& gameStage);

    OrvelWidget *_frameLayout = nullptr, *_window = nullptr;
    OrvelIcon* _picture = nullptr;
    std::vector<OrvelIcon*> _fish;
    Tween _opening;
    double _menuOpenedAtTime = 0; // game time
    bool _isTutorial = false, _isLeaving = false;
};

}
