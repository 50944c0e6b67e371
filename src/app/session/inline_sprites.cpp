#include "app/session/inline_sprites.h"

#include "common/enum_util.h"

namespace tidewake {

namespace {

template<class Value> std::string NameOf(Value value) {
    std::string_view name = EnumUtil::Name(value);
    return name.empty() ? std::to_string(int(value)) : std::string(name);
}

}

const char* InlineSprites::FromLootId(LootID loot) {
    switch (loot) {
    case LootID::Coin: return Coin;
    case LootID::Cash: return Cash;
    case LootID::UpgradeToken: return UpgradeToken;
    case LootID::None:
    case LootID::AdWatched: break;
    }
    LogInformation("InlineSprites.FromLootId is missing a mapping for loot: " + NameOf(loot));
    return "";
}

const char* InlineSprites::FromGoods(GoodsType goodsType, uint16_t goodsId) {
    switch (goodsType) {
    case GoodsType::Loot: return FromLootId(LootID(goodsId));
    case GoodsType::AdPlacement: return Video;
    case GoodsType::License: return LicenseAdventureVIP;
    default:
        LogInformation("InlineSprites.FromGoods is missing a mapping for GoodsType: " + NameOf(goodsType));
        return "";
    }
}

const char* InlineSprites::FromRating(Rating rating) {
    constexpr const char* RATINGS[] = {RatingD, RatingC, RatingB, RatingA, RatingS};
    return rating <= Rating::S ? RATINGS[int(rating)] : "";
}

const char* InlineSprites::FromFishingAttribute(FishingAttribute attribute) {
    switch (attribute) {
    case FishingAttribute::LineTensionMax: return Sword;
    case FishingAttribute::ReelingSpeed: return Reel;
    case FishingAttribute::LineLength: return Line;
    case FishingAttribute::CastDistanceMax: return Casting;
    case FishingAttribute::OvertensionResistance: return OvertensionResistance;
    case FishingAttribute::CriticalHit: return CriticalHit;
    case FishingAttribute::GrowFish:
    case FishingAttribute::SellPlus:
    case FishingAttribute::CritStun: return "";
    case FishingAttribute::None: break;
    }
    LogWarning("InlineSprites.FromFishingAttribute is missing a mapping for FishingAttribute: " + NameOf(attribute));
    return "";
}

}
