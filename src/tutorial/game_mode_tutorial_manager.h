// The stage where new players start. It has one mission, which opens the first stage of the adventure.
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
    void MaybeAddHudMission(); // does nothing until the player has learned to fish

    GameContext* _gameContext = nullptr;
    Mission* _tutorialMission = nullptr; // null for visitors who have completed it, because the server doesn't send it
    MissionBoxWidget* _missionHud = nullptr;
    bool _isOpen = false; // true after the first stage of the adventure has been announced as unlocked
};

}
