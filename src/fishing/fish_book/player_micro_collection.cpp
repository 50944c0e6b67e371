#include "fishing/fish_book/player_micro_collection.h"

#include "common/enum_util.h"

namespace tidewake {

PlayerMicroCollection::PlayerMicroCollection(const MicroCollectionRewardsDatabase& rewardsDB,
                                             const FishDatabase& fishDB, const FishFilterDatabase& fishFilterDB,
                                             const PlayerFishBook& fishBook, const std::string& fishFilterId,
                                             bool isTutorial)
    : _rewardsDB(rewardsDB)
    , _fishBook(fishBook)
    , _useCollectionRewards(!isTutorial) {
    const FishFilterConfig* filter = fishFilterDB.GetConfig(fishFilterId);
    if (!filter) return;
    PlayerFishBook::Configs fishes = fishDB.GetConfigsForFishIDs(filter->FishIDs);
    for (int element = 0; element <= int(Element::Light); ++element)
        for (int rarity = 0; rarity <= int(Rarity::Legendary); ++rarity) {
            MicroCollection collection{.Rarity = Rarity(rarity), .Element = Element(element)};
            for (const FishConfig* fish : fishes)
                if (fish->Rarity == collection.Rarity && fish->Element == collection.Element)
                    collection.FishConfigs.push_back(fish);
            if (collection.FishConfigs.empty()) continue;
            collection.Id = element ? EnumUtil::Name(collection.Element) : EnumUtil::Name(collection.Rarity);
            _collections.push_back(std::move(collection));
        }
}

const MicroCollection* PlayerMicroCollection::Find(std::string_view collectionId) const {
    for (auto& collection : _collections)
        if (collection.Id == collectionId) return &collection;
    return nullptr;
}

void PlayerMicroCollection::Set(const std::map<Rarity, Rating>& rarityRating,
                                const std::map<Element, Rating>& specialRating) {
    for (auto& collection : _collections) {
        bool special = collection.Element != Element::None;
        auto common = rarityRating.find(collection.Rarity);
        auto element = specialRating.find(collection.Element);
        if (!special && common != rarityRating.end()) collection.NextRedeemRating = common->second;
        if (special && element != specialRating.end()) collection.NextRedeemRating = element->second;
    }
    CollectionUpdatedEvent.Raise();
}

bool PlayerMicroCollection::CanRedeemReward(const MicroCollection& collection) const {
    std::optional<Rating> completed = GetFishCaughtBestRating(collection);
    return completed && *completed >= collection.NextRedeemRating;
}

std::string PlayerMicroCollection::GetRedeemableCollectionId() const {
    for (auto& collection : _collections)
        if (CanRedeemReward(collection)) return collection.Id;
    return "";
}

}
