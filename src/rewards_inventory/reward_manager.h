// Gives the player what a catch brings, once each, in the order in which it came, and has it shown.
#pragma once

#include "engine/component.h"

namespace tidewake {

class EntityMessage;
class GameContext;
struct EMFishCollected;

class RewardManager : public Component {
public:
    RewardManager& Setup(GameContext& gameContext);

private:
    void OnEntityMessage(const EntityMessage& message);
    void Redeem(const EMFishCollected& caught);
    void OnLevelUp(int level);

    GameContext* _gameContext = nullptr;
};

}
