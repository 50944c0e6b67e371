// Tags that put a small picture into a text. The number is the picture's place in the sheet of text sprites.
#pragma once

#include "model/wire_enums.h"

namespace tidewake {

struct InlineSprites {
    static constexpr const char *Cash = "<sprite=0>", *Shield = "<sprite=1>", *Sword = "<sprite=2>",
                                *Coin = "<sprite=3>", *FishScore = "<sprite=4>", *Star = "<sprite=5>",
                                *XPStar = "<sprite=6>", *Casting = "<sprite=7>", *Line = "<sprite=8>",
                                *Reel = "<sprite=9>", *Infinity = "<sprite=10>", *RatingD = "<sprite=11>",
                                *RatingC = "<sprite=12>", *RatingB = "<sprite=13>", *RatingA = "<sprite=14>",
                                *RatingS = "<sprite=15>", *FishRegular = "<sprite=16>", *UpgradeToken = "<sprite=17>",
                                *FishSpecial = "<sprite=18>", *Video = "<sprite=19>", *Gear = "<sprite=20>",
                                *LicenseAdventureVIP = "<sprite=21>", *HP = "<sprite=22>", *CriticalHit = "<sprite=23>",
                                *Lock = "<sprite=24>", *OvertensionResistance = "<sprite=25>",
                                *ArrowRight = "<sprite=26>";

    // Each returns the tag of a picture, or an empty text if there is none. Unexpected values are logged.
    static const char* FromLootId(LootID loot);
    static const char* FromGoods(GoodsType goodsType, uint16_t goodsId);
    static const char* FromRating(Rating rating);
    static const char* FromFishingAttribute(FishingAttribute attribute);
};

}
