// A player's first place: it has one mission, and once that is done the sea is open.
#pragma once

#include "engine/component.h"

namespace tidewake {

class GameContext;
class Mission;
class MissionBoxWidget;

class GameModeTutorialManager : public Component {
public:
    GameModeTutorialManager& Setup(GameContext& gameContext);

private:
    void CheckLocation();
    void MaybeAddHudMission(); // not before the player can fish

    GameContext* _gameContext = nullptr;
    Mission* _tutorialMission = nullptr;
    MissionBoxWidget* _missionHud = nullptr;
    bool _isOpen = false; // the way out has been shown
};

}
