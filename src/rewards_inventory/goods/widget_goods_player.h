// Shows how much the player has of some goods, and updates itself: for the HUD's counters and the entries of
// inventories.
#pragma once

#include "rewards_inventory/goods/widget_goods.h"
#include "rewards_inventory/goods/widget_goods_loot.h"
#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

class PlayerBaitManager;
class PlayerContext;
class PlayerLootManager;
class PlayerPowerUpManager;

class WidgetGoodsLootPlayer : public OrvelButton {
public:
    static WidgetGoodsLootPlayer& Create(PlayerContext& player, LootID lootId);
    OrvelWidget* ParticlePivot() const { return _widgetInventory->ParticlePivot(); }
    void SetOffset(Vec3 offset) { _pivot->SetOffset(offset); }

private:
    void RefreshMaxCapacity(); // shows the limit next to the amount once it is reached

    const PlayerLootManager* _lootManager = nullptr;
    LootID _lootId = LootID::None;
    OrvelPivot* _pivot = nullptr;
    WidgetGoodsLoot* _widgetInventory = nullptr;
    OrvelLabel* _maxCapacityLabel = nullptr;
};

class WidgetGoodsBaitPlayer : public OrvelWidget {
public:
    static WidgetGoodsBaitPlayer& Create(PlayerBaitManager& baits, uint16_t baitHashedId);
    uint16_t BaitHashedId() const { return _baitWidget->HashedId(); }

private:
    WidgetGoodsBait* _baitWidget = nullptr;
};

class WidgetGoodsPowerUpPlayer : public OrvelWidget {
public:
    static WidgetGoodsPowerUpPlayer& Create(PlayerPowerUpManager& powerUps, uint16_t hashedId);
    uint16_t HashedId() const { return _powerUpWidget->HashedId(); }

private:
    WidgetGoodsPowerUp* _powerUpWidget = nullptr;
};

}
