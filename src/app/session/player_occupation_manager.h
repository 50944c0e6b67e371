// Tells the others what the player is busy with.
#pragma once

#include "engine/component.h"
#include "model/wire_enums.h"

namespace tidewake {

class EntityMessage;
class GameContext;

class PlayerOccupationManager : public Component {
public:
    PlayerOccupationManager& Setup(GameContext& gameContext);
    void UpdatePlayerOccupation(PlayerOccupation occupation);

private:
    void OnEntityMessage(const EntityMessage& message);

    GameContext* _gameContext = nullptr;
    PlayerOccupation _currentOccupation = PlayerOccupation::None; // as the server was told last
};

}
