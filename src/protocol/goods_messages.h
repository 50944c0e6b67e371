// The player's goods, and the shop.
#pragma once

#include "common/date_time.h"
#include "model/goods_inventory.h"
#include "model/wire_records.h"
#include "protocol/network_message.h"

namespace tidewake {

struct NetworkMessageGoodsInventoryRequest : MessageOf<NetworkMessageType::GoodsInventoryRequest> {
    GoodsType Type = GoodsType::Bait;

    void Slots(auto& slots) { slots(Type, Unused()); }
};

// How much the player has of the listed goods of one type. These amounts replace the old ones.
struct NetworkMessageGoodsInventoryUpdate : MessageOf<NetworkMessageType::GoodsInventoryUpdate> {
    GoodsType Type = GoodsType::Bait;
    std::vector<GoodsItem> Inventory;

    void Slots(auto& slots) { slots(Type, Inventory); }
    void AfterReading() {
        for (GoodsItem& item : Inventory) item.GoodsType = Type;
    }
};

struct NetworkMessageProductBuyRequest : MessageOf<NetworkMessageType::ProductBuyRequest> {
    uint16_t HashedProductID = 0;

    void Slots(auto& slots) { slots(HashedProductID); }
};

struct NetworkMessageProductBuyReply : MessageOf<NetworkMessageType::ProductBuyReply> {
    uint16_t ProductHashedID = 0;
    GoodsInventory Reward;
    uint64_t RewardKitID = 0; // 0: none

    void Slots(auto& slots) { slots(ProductHashedID, Reward, RewardKitID); }
};

struct NetworkMessageProductKitOffersRequest : MessageOf<NetworkMessageType::ProductKitOffersRequest> {};

struct NetworkMessageProductKitOffersReply : MessageOf<NetworkMessageType::ProductKitOffersReply> {
    std::vector<NetworkKitOffer> Offers;
    DateTime Expiration = DateTime::FromUnixSeconds(0); // UTC

    void Slots(auto& slots) { slots(Offers, Expiration); }
};

// The player has become VIP and gets these goods.
struct NetworkMessageBecomeVIP : MessageOf<NetworkMessageType::BecomeVIP> {
    GoodsInventory Reward;

    void Slots(auto& slots) { slots(Reward); }
};

}
