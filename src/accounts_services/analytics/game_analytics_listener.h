// Reports to analytics what the player does in one game, such as purchases, earnings, changes of gear, and how each
// cast ends.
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
    void LogSpent(const std::string& item, const GoodsInventory& cost); // logs only the first currency of the cost
    void OnEntityMessage(const EntityMessage& message);
    void LogActivity(bool isCaught, int saleValue, int multiplier);

    GameContext* _gameContext = nullptr;
    AnalyticsManager* _analytics = nullptr;
    const BaitConfig* _currentBaitConfig = nullptr; // the bait on the player's hook; null before the first hook
    const FishConfig* _currentFishConfig = nullptr; // the last fish on the player's hook; null if none has bitten
    float _currentFishScale = 0;
};

}
