// What the shop sells. Each product gives one reward, in return for goods such as coins or for watching an ad.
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
    std::string GetGroupIconPrefabPath(int index) const; // index: the product's position in its shop section, from 0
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
    using Products = std::vector<const ProductConfig*>; // in the order of the table; may be empty

    ProductDatabase() : ConfigTable("Product", "_productConfig") {}
    const ProductConfig* GetConfig(std::string_view productID) const { return Find(productID); }
    const ProductConfig* GetConfigByHashedID(uint16_t hashedID) const { return Find(hashedID); }
    Products GetConfigByGroupID(ProductGroupID groupID) const;

    // These two functions find products by their reward. They ignore products that belong to a group.
    Products GetConfigByRewardGoodsType(GoodsType goodsType) const;
    const ProductConfig* GetConfigByRewardGoodsTypeAndID(GoodsType goodsType, uint16_t id) const;

    // For coins, returns the one or two smallest packs that are larger than the missing amount. If all packs are too
    // small, returns the largest one. For other currencies, returns nothing.
    Products GetBestMissingLootProduct(LootID lootID, int missingAmount) const;
    // Returns up to three coin packs to offer, from small to large. Players with more coins are offered larger packs.
    Products GetCoinsProduct(int coinsBalance) const;

    void AfterReading();
    void ParseConfig(const CSVData& sheet);

private:
    bool IsRead() const; // false, with a warning, if the table is empty

    std::map<std::pair<GoodsType, uint16_t>, const ProductConfig*> _indexByReward;
};

}
