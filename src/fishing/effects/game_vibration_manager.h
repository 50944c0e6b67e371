// Makes the phone vibrate when a fish bites this player's hook. The better the fish, the stronger the vibration; for a
// critical hit, it is always strong.
#pragma once

#include "engine/component.h"

namespace tidewake {

class EntityMessage;
class GameContext;
class VibrationManager;
struct EntityEvents;

class GameVibrationManager : public Component {
public:
    GameVibrationManager& Setup(GameContext& gameContext, EntityEvents& entityEvents);

private:
    void OnEntityMessage(const EntityMessage& message);

    VibrationManager* _vibrationManager = nullptr;
    GameContext* _gameContext = nullptr;
};

}
