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
    // Null until the server sends this mission. The server doesn't send it to visitors who have completed it.
    Mission* _tutorialMission = nullptr;
    MissionBoxWidget* _missionHud = nullptr;
    bool _isOpen = false; // true after the first stage of the adventure has been announced as unlocked
};

}
