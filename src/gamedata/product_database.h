// What the shop sells: one cost in goods, or one view of an ad, for one reward.
#pragma once

#include "gamedata/config_table.h"
#include "model/gear_set.h"
#include "model/goods_item.h"

#include <map>

namespace tidewake {

struct ProductConfig {
    std::string ID;
    ProductGroupID GroupID = ProductGroupID::None;
    GoodsItem Cost, Reward;
    enum Rarity Rarity = Rarity::None;

    uint16_t HashedID() const { return CRC::CRC16(ID); }
    std::string TitleID() const;
    std::string GetIconPrefabPath() const;
    std::string GetGroupIconPrefabPath(int index) const; // the place in its section of the shop, from 0
    bool IsCostAnAdPlacement() const { return Cost.GoodsType == GoodsType::AdPlacement; }
    bool IsGearProduct() const { return IsGear(Reward.GoodsType); }

    template<class Visitor> void Fields(Visitor& field) {
        field("ID", ID);
        field("GroupID", GroupID);
        field("Cost", Cost);
        field("Reward", Reward);
        field("Rarity", Rarity);
    }
};

class ProductDatabase : public ConfigTable<ProductConfig> {
public:
    static constexpr const char* AdWatchGearOfferID = "productAdWatchGearOffer";
    using Products = std::vector<const ProductConfig*>; // in table order; none when there are no such products

    ProductDatabase() : ConfigTable("Product", "_productConfig") {}
    const ProductConfig* GetConfig(std::string_view productID) const { return Find(productID); }
    const ProductConfig* GetConfigByHashedID(uint16_t hashedID) const { return Find(hashedID); }
    Products GetConfigByGroupID(ProductGroupID groupID) const;

    // Only products without a group are found by what they give.
    Products GetConfigByRewardGoodsType(GoodsType goodsType) const;
    const ProductConfig* GetConfigByRewardGoodsTypeAndID(GoodsType goodsType, uint16_t id) const;

    Products GetBestMissingLootProduct(LootID lootID, int missingAmount) const; // up to two coin packs
    Products GetCoinsProduct(int coinsBalance) const;                           // up to three, from small to large

    void AfterReading();
    void ParseConfig(const CSVData& sheet);

private:
    bool IsRead() const; // with a warning when not

    std::map<std::pair<GoodsType, uint16_t>, const ProductConfig*> _indexByReward;
};

}
