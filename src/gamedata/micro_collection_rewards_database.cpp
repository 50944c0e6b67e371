#include "gamedata/micro_collection_rewards_database.h"

#include "gamedata/authoring/csv_data.h"

namespace tidewake {

std::optional<GoodsInventory> MicroCollectionRewardsDatabase::GetCollectionRewards(Rating rating, Rarity rarity) const {
    auto found = std::find_if(_collectionRewardsConfig.rbegin(), _collectionRewardsConfig.rend(),
                              [=](auto& config) { return config.Rating == rating && config.Rarity == rarity; });
    return found == _collectionRewardsConfig.rend() ? std::nullopt : std::optional(GoodsInventory::Of({found->Reward}));
}

void MicroCollectionRewardsDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _collectionRewardsConfig.push_back({sheet.GetEnum(line, "Rating", Rating::None),
                                            sheet.GetEnum(line, "Rarity", Rarity::None),
                                            sheet.GetGoods(line, "Reward")});
}

}
