// Tells the other players what this player is doing: fishing, chatting or watching an ad.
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
    PlayerOccupation _currentOccupation = PlayerOccupation::None; // as last sent to the server
};

}
