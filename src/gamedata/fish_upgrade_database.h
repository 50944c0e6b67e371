// What each level of a species in the fish book costs: a number of catches, and coins.
#pragma once

#include "gamedata/config_table.h"
#include "model/goods_item.h"

namespace tidewake {

struct FishUpgradeConfig {
    static constexpr int CASH = 1, XP = 1; // rewards for each new level

    enum Rarity Rarity = Rarity::None;
    std::string FishID;      // empty if the row is for all species of this rarity
    std::vector<int> Amount; // catches needed for each level
    std::vector<GoodsItem> Cost;

    int GetAmount(int fishLevel) const {
        return IsLevel(fishLevel, Amount.size()) ? Amount[size_t(fishLevel)] : INT32_MAX;
    }
    const GoodsItem* GetCost(int fishLevel) const {
        return IsLevel(fishLevel, Cost.size()) ? &Cost[size_t(fishLevel)] : nullptr;
    }
    bool CanUpgrade(int fishLevel) const { return GetCost(fishLevel); }
    int MaxLevel() const { return int(Amount.size()); }

    template<class Visitor> void Fields(Visitor& field) {
        field("Rarity", Rarity);
        field("FishID", FishID);
        field("Amount", Amount);
        field("Cost", Cost);
    }

private:
    static bool IsLevel(int level, size_t count) { return level >= 0 && size_t(level) < count; }
};

class FishUpgradeDatabase {
public:
    const char* GetConfigName() const { return "FishUpgrade"; }
    const std::vector<FishUpgradeConfig>& GetConfigs() const { return _fishUpgradeConfig; }
    // Returns the row of this species. If it has none, returns the row of the rarity.
    const FishUpgradeConfig* GetConfig(std::string_view fishId, Rarity rarity) const;

    template<class Visitor> void Fields(Visitor& field) { field("_fishUpgradeConfig", _fishUpgradeConfig); }
    void ParseConfig(const CSVData& sheet); // the sheet has one row per level

private:
    std::vector<FishUpgradeConfig> _fishUpgradeConfig;
};

}
