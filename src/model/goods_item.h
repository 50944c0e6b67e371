// An amount of something that a player can own, pay or get. Its type and a 16-bit id say what it is.
#pragma once

#include "model/wire_enums.h"

namespace tidewake {

struct LootItem {
    LootID Id = LootID::None;
    int Amount = 0;
};

struct BaitItem {
    uint16_t HashedId = 0;
    int Amount = 0;
};

struct GoodsItem {
    enum GoodsType GoodsType = GoodsType::None;
    uint16_t ID = 0; // a LootID, a LicenseID, or the hash of the item's text id in the game data
    int Amount = 0;

    GoodsItem() = default;
    GoodsItem(enum GoodsType goodsType, uint16_t id, int amount) : GoodsType(goodsType), ID(id), Amount(amount) {}
    GoodsItem(LootItem loot) : GoodsItem(GoodsType::Loot, uint16_t(loot.Id), loot.Amount) {}

    static GoodsItem FromJson(std::string_view json);
    std::string ToString() const;
    bool operator==(const GoodsItem&) const = default;

    template<class Visitor> void Fields(Visitor& field) {
        field("GoodsType", GoodsType);
        field("ID", ID);
        field("Amount", Amount);
    }
};

struct GoodsFactory {
    // Creates an item from a text id: "Coin", "AdventureVIP", or the id of a row in the game data.
    static GoodsItem Create(GoodsType type, std::string_view goodsId, int amount);
};

}
