// Prices of kits: what an upgrade by one level costs, and what a sale brings.
#pragma once

#include "gamedata/key_value_database.h"
#include "model/wire_enums.h"

namespace tidewake {

struct KitPrices {
    // Prices are in coins, rounded up to whole hundreds. A kit's level is the sum of its effects' levels.
    static int GetUpgradeCostAtLevel(const KeyValueDatabase& keyValueDB, Rarity rarity, int level);
    static int GetSellRewardAtLevel(const KeyValueDatabase& keyValueDB, Rarity rarity, int level);
};

}
