// Messages about the fish book, and about the collections that a player completes by catching the fish in it.
#pragma once

#include "model/goods_inventory.h"
#include "model/wire_records.h"
#include "protocol/network_message.h"

namespace tidewake {

struct NetworkMessageFishBookRequest : MessageOf<NetworkMessageType::FishBookRequest> {};

struct NetworkMessageFishBookUpdate : MessageOf<NetworkMessageType::FishBookUpdate> {
    std::vector<FishBookEntryProfile> Fishes;

    void Slots(auto& slots) { slots(Fishes); }
};

struct NetworkMessageCollectionStateRequest : MessageOf<NetworkMessageType::CollectionStateRequest> {};

// For each collection, the next rating whose reward can be redeemed. Collections that aren't listed haven't changed.
struct NetworkMessageCollectionStateReply : MessageOf<NetworkMessageType::CollectionStateReply> {
    std::map<Rarity, Rating> RarityRating;
    std::map<Element, Rating> SpecialRating;

    void Slots(auto& slots) { slots(CollectionRatings{RarityRating, SpecialRating}); }
};

// Each collection belongs either to an element or to a rarity. The other field is None.
struct NetworkMessageCollectionRedeemRequest : MessageOf<NetworkMessageType::CollectionRedeemRequest> {
    enum Element Element = Element::None;
    enum Rarity Rarity = Rarity::None;

    void Slots(auto& slots) { slots(Element, Rarity); }
};

struct NetworkMessageCollectionRedeemReply : MessageOf<NetworkMessageType::CollectionRedeemReply> {
    GoodsInventory Reward;
    std::map<Rarity, Rating> RarityRating;
    std::map<Element, Rating> SpecialRating;

    void Slots(auto& slots) { slots(Reward, CollectionRatings{RarityRating, SpecialRating}); }
};

}
