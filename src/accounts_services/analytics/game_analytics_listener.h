// Tells analytics what the player does in one game: what is bought, earned and worn, and how each cast ends.
#pragma once

#include "engine/component.h"
#include "model/goods_inventory.h"

namespace tidewake {

class AnalyticsManager;
class EntityMessage;
class GameContext;
class GameMenuContext;
struct BaitConfig;
struct FishConfig;

class GameAnalyticsListener : public Component {
public:
    GameAnalyticsListener& Setup(GameContext& gameContext, GameMenuContext& gameMenuContext,
                                 AnalyticsManager& analytics);

private:
    void LogSpent(const std::string& item, const GoodsInventory& cost); // the first currency of the cost
    void OnEntityMessage(const EntityMessage& message);
    void LogActivity(bool isCaught, int saleValue, int multiplier);

    GameContext* _gameContext = nullptr;
    AnalyticsManager* _analytics = nullptr;
    const BaitConfig* _currentBaitConfig = nullptr; // on the own hook; none before the first
    const FishConfig* _currentFishConfig = nullptr; // last hooked on it
    float _currentFishScale = 0;
};

}
