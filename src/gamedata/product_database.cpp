#include "gamedata/product_database.h"

#include "common/enum_util.h"
#include "common/text_format.h"

namespace tidewake {

std::string ProductConfig::TitleID() const { return "txt_shop" + StringUtil::UppercaseFirst(ID) + "Title"; }
std::string ProductConfig::GetIconPrefabPath() const {
    return "Icons/icon" + StringUtil::UppercaseFirst(ID) + "Prefab";
}
std::string ProductConfig::GetGroupIconPrefabPath(int index) const {
    return "Icons/icon" + std::string(EnumUtil::Name(GroupID)) + std::to_string(index) + "Prefab";
}

void ProductDatabase::AfterReading() {
    ConfigTable::AfterReading();
    _indexByReward.clear();
    for (const ProductConfig& product : _rows) {
        if (product.GroupID != ProductGroupID::None) continue;
        const ProductConfig*& place = _indexByReward[{product.Reward.GoodsType, product.Reward.ID}];
        if (place) LogWarning(place->ID + " is being overwritten by " + product.ID);
        place = &product;
    }
}

bool ProductDatabase::IsRead() const {
    if (_rows.empty()) LogWarning("ProductDatabase hasn't been parsed yet");
    return !_rows.empty();
}

ProductDatabase::Products ProductDatabase::GetConfigByGroupID(ProductGroupID groupID) const {
    Products products;
    if (!IsRead() || groupID == ProductGroupID::None) return products;
    for (const ProductConfig& product : _rows)
        if (product.GroupID == groupID) products.push_back(&product);
    return products;
}

ProductDatabase::Products ProductDatabase::GetConfigByRewardGoodsType(GoodsType goodsType) const {
    Products products;
    if (!IsRead()) return products;
    for (const ProductConfig& product : _rows)
        if (product.Reward.GoodsType == goodsType &&
            GetConfigByRewardGoodsTypeAndID(goodsType, product.Reward.ID) == &product)
            products.push_back(&product);
    return products;
}

const ProductConfig* ProductDatabase::GetConfigByRewardGoodsTypeAndID(GoodsType goodsType, uint16_t id) const {
    if (!IsRead()) return nullptr;
    auto found = _indexByReward.find({goodsType, id});
    return found == _indexByReward.end() ? nullptr : found->second;
}

ProductDatabase::Products ProductDatabase::GetBestMissingLootProduct(LootID lootID, int missingAmount) const {
    if (lootID != LootID::Coin) return {};
    Products packs = GetConfigByGroupID(ProductGroupID::ConvertCoin), best;
    for (const ProductConfig* pack : packs)
        if (pack->Reward.Amount > missingAmount && best.size() < 2) best.push_back(pack);
    if (best.empty() && !packs.empty()) best.push_back(packs.back());
    return best;
}

ProductDatabase::Products ProductDatabase::GetCoinsProduct(int coinsBalance) const {
    Products packs = GetConfigByGroupID(ProductGroupID::ConvertCoin), shown;
    int count = int(packs.size());
    if (count <= 3) return packs;
    auto enough = std::ranges::find_if(packs, [=](auto* pack) { return pack->Reward.Amount >= coinsBalance; });
    int place = std::min(int(enough - packs.begin()), count - 3);
    // Offer three packs, from the index place on. surplus is the number of packs after place that aren't needed: while
    // there are any, leave out one pack after each offered pack.
    for (int surplus = count - 3 - place; place < count && shown.size() < 3; place += surplus-- > 0 ? 2 : 1)
        shown.push_back(packs[size_t(place)]);
    return shown;
}

}
