// What it takes to raise a species in the fish book: catches and coins for each level.
#pragma once

#include "gamedata/config_table.h"
#include "model/goods_item.h"

namespace tidewake {

struct FishUpgradeConfig {
    static constexpr int CASH = 1, XP = 1; // that each new level brings

    enum Rarity Rarity = Rarity::None;
    std::string FishID;      // empty for the ladder that all species of a rarity share
    std::vector<int> Amount; // fish caught, for each level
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
    const FishUpgradeConfig* GetConfig(std::string_view fishId,
                                       Rarity rarity) const; // the species' own ladder, else the rarity's

    template<class Visitor> void Fields(Visitor& field) { field("_fishUpgradeConfig", _fishUpgradeConfig); }
    void ParseConfig(const CSVData& sheet); // one row a level

private:
    std::vector<FishUpgradeConfig> _fishUpgradeConfig;
};

}
