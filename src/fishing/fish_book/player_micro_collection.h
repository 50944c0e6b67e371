// The fish of a stage, in small collections: one per rarity, and one per element for the special fish. A collection
// gives a reward for each rating that all of its fish have reached.
#pragma once

#include "fishing/fish_book/player_fish_book.h"
#include "gamedata/fish_filter_database.h"
#include "gamedata/micro_collection_rewards_database.h"

#include <map>

namespace tidewake {

struct MicroCollection {
    std::string Id; // such as "Common" or "Fire"
    enum Rarity Rarity = Rarity::None;
    enum Element Element = Element::None;
    PlayerFishBook::Configs FishConfigs;
    Rating NextRedeemRating = Rating::D; // None if all rewards have been paid
};

class PlayerMicroCollection {
public:
    PlayerMicroCollection(const MicroCollectionRewardsDatabase& rewardsDB, const FishDatabase& fishDB,
                          const FishFilterDatabase& fishFilterDB, const PlayerFishBook& fishBook,
                          const std::string& fishFilterId, bool isTutorial);

    Event<> CollectionUpdatedEvent;
    const std::vector<MicroCollection>& Collections() const { return _collections; }
    const MicroCollection* Find(std::string_view collectionId) const; // null if the stage has no such collection

    // Sets for each collection the rating that earns its next reward, as sent by the server.
    void Set(const std::map<Rarity, Rating>& rarityRating, const std::map<Element, Rating>& specialRating);

    std::optional<Rating> GetFishCaughtBestRating(const MicroCollection& collection) const {
        return _fishBook.FindBestCompletedRating(collection.FishConfigs);
    }
    bool UseCollectionRewards() const { return _useCollectionRewards; } // false in the tutorial
    bool CanRedeemReward(const MicroCollection& collection) const;
    std::string GetRedeemableCollectionId() const; // empty when there is none
    bool CanRedeemCollectionRewards() const { return _useCollectionRewards && !GetRedeemableCollectionId().empty(); }
    auto GetReward(Rating rating, Rarity rarity) const { return _rewardsDB.GetCollectionRewards(rating, rarity); }

private:
    const MicroCollectionRewardsDatabase& _rewardsDB;
    const PlayerFishBook& _fishBook;
    std::vector<MicroCollection> _collections;
    bool _useCollectionRewards;
};

}
