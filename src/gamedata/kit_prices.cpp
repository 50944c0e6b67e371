#include "gamedata/kit_prices.h"

namespace tidewake {

static int WholeHundreds(float coins) { return 100 * int(std::ceil(coins / 100)); }

int KitPrices::GetUpgradeCostAtLevel(const KeyValueDatabase& keyValueDB, Rarity rarity, int level) {
    float base = keyValueDB.Get(KeyValue::KitUpgradeBaseFactor, 500.0f);
    float rarityExp = keyValueDB.Get(KeyValue::KitUpgradeRarityExp, 1.5f);
    float levelExp = keyValueDB.Get(KeyValue::KitUpgradeLevelExp, 1.25f);
    return WholeHundreds(base * std::pow(float(rarity), rarityExp) * std::pow(float(level), levelExp));
}

int KitPrices::GetSellRewardAtLevel(const KeyValueDatabase& keyValueDB, Rarity rarity, int level) {
    float exponent = keyValueDB.Get(KeyValue::KitSellExp, 0.6f);
    float factor = keyValueDB.Get(KeyValue::KitSellMult, 5.0f);
    float total = 0;
    for (int i = 1; i <= level; ++i) total += float(GetUpgradeCostAtLevel(keyValueDB, rarity, i));
    return WholeHundreds(factor * std::pow(total, exponent));
}

}
