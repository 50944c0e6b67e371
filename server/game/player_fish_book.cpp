// The fish book and its collections.
#include "gamedata/fish_util.h"
#include "server/game/player.h"

namespace tidewake::server {

// Collections are numbered: those of special fish by FIRST_ELEMENT plus the Element, the others by rarity.
static constexpr int FIRST_ELEMENT = 16;

void Player::SendFishBook() {
    std::vector<FishBookEntryProfile> fishes;
    for (auto& [id, entry] : Profile.Fishes()) fishes.push_back(entry);
    SendFishBook(fishes);
}

void Player::SendFishBook(const std::vector<FishBookEntryProfile>& fishes) {
    std::vector<wire::FishBookEntry> entries;
    for (auto& fish : fishes) // the upper 12 bits hold the count, the lower 4 the level
        entries.emplace_back(fish.HashedId, uint16_t(std::min(fish.Count, 4095) << 4 | fish.Level), fish.Scale);
    SendMessage([&](auto& b) { return wire::CreateMessageFishBookUpdate(b, b.CreateVectorOfStructs(entries)); });
}

void Player::UpgradeFish(uint16_t species) {
    const FishConfig* fish = _data.Tables.FishDB().GetConfigByHashedId(species);
    const FishUpgradeConfig* ladder =
        fish && _mode.FishUpgrade ? _data.Tables.FishUpgradeDB().GetConfig(fish->Id, fish->Rarity) : nullptr;
    FishBookEntryProfile entry = Profile.Fish(species);
    if (!ladder || !ladder->CanUpgrade(entry.Level)) return;
    GoodsItem cost = *ladder->GetCost(entry.Level), cash = LootItem{LootID::Cash, FishUpgradeConfig::CASH};
    // The client has already paid the cost and added the cash. Send it the correct amounts, even if this is refused.
    Profile.Correct({{cost, cash}});
    if (entry.Count >= ladder->GetAmount(entry.Level) && Profile.Exchange(cost, cash)) {
        entry.Count -= ladder->GetAmount(entry.Level);
        ++entry.Level;
        Profile.ChangeFish(entry);
        Profile.OweXp(FishUpgradeConfig::XP);
    }
    SendFishBook({entry}); // even if this was refused, as the client has already changed its own book
}

// Returns the next grade for which each collection pays a reward.
flatbuffers::Offset<wire::RedeemedRating> Player::NextRatings(flatbuffers::FlatBufferBuilder& b) const {
    std::vector<int8_t> rarities, specials;
    for (int rarity = 0; rarity <= int(Rarity::Legendary); ++rarity)
        rarities.push_back(int8_t(Profile.NextRating(_stage.Id, rarity)));
    for (int element = 0; element <= int(Element::Light); ++element)
        specials.push_back(int8_t(Profile.NextRating(_stage.Id, FIRST_ELEMENT + element)));
    return wire::CreateRedeemedRating(b, b.CreateVector(rarities), b.CreateVector(specials));
}

void Player::SendCollections() {
    SendMessage([&](auto& b) { return wire::CreateMessageCollectionStateReply(b, NextRatings(b)); });
}

void Player::RedeemCollection(Element element, Rarity rarity) {
    const FishFilterConfig* filter = _data.Tables.FishFilterDB().GetConfig(_stage.FishFilterID);
    if (!filter || _mode.IsTutorial || element > Element::Light || rarity > Rarity::Legendary) return;
    int collection = element == Element::None ? int(rarity) : FIRST_ELEMENT + int(element);
    int next = Profile.NextRating(_stage.Id, collection);
    int completed = int(Rating::S), species = 0;
    for (const FishConfig* fish : _data.Tables.FishDB().GetConfigsForFishIDs(filter->FishIDs)) {
        if (fish->Element != element || fish->Rarity != rarity) continue;
        ++species;
        float scale = Profile.Fish(fish->HashedId()).Scale;
        completed = std::min(completed, scale > 0 ? int(FishUtil::ComputeRatingFromFactor(scale)) : -1);
    }
    auto reward = _data.Tables.MicroCollectionRewardsDB().GetCollectionRewards(Rating(next), rarity);
    if (!species || next > int(Rating::S) || completed < next || !reward) return;
    Profile.Exchange({}, *reward);
    Profile.SetNextRating(_stage.Id, collection, next == int(Rating::S) ? int(Rating::None) : next + 1);
    SendMessage([&](auto& b) {
        auto ratings = NextRatings(b);
        return wire::CreateMessageCollectionRedeemReply(b, b.CreateVectorOfStructs(ToNet(*reward)), ratings);
    });
}

}
