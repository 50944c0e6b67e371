// Rewards for complete collections: all species of one rarity at a stage, each caught with at least a certain rating.
#pragma once

#include "gamedata/config_table.h"
#include "model/goods_inventory.h"

namespace tidewake {

struct MicroCollectionRewardsConfig {
    enum Rating Rating = Rating::None;
    enum Rarity Rarity = Rarity::None;
    std::optional<GoodsItem> Reward;

    template<class Visitor> void Fields(Visitor& field) {
        field("Rating", Rating);
        field("Rarity", Rarity);
        field("Reward", Reward);
    }
};

class MicroCollectionRewardsDatabase {
public:
    const char* GetConfigName() const { return "MicroCollectionRewards"; }
    std::optional<GoodsInventory> GetCollectionRewards(Rating rating, Rarity rarity) const;

    template<class Visitor> void Fields(Visitor& field) { field("_collectionRewardsConfig", _collectionRewardsConfig); }
    void ParseConfig(const CSVData& sheet);

private:
    std::vector<MicroCollectionRewardsConfig> _collectionRewardsConfig;
};

}
