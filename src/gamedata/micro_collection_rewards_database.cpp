#include "gamedata/micro_collection_rewards_database.h"

namespace tidewake {

std::optional<GoodsInventory> MicroCollectionRewardsDatabase::GetCollectionRewards(Rating rating, Rarity rarity) const {
    auto found = std::find_if(_collectionRewardsConfig.rbegin(), _collectionRewardsConfig.rend(),
                              [=](auto& config) { return config.Rating == rating && config.Rarity == rarity; });
    return found == _collectionRewardsConfig.rend() ? std::nullopt : std::optional(GoodsInventory::Of({found->Reward}));
}

}
