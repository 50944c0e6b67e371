// A catch as the screens show it, long after the fish has left the sea.
#pragma once

#include "common/text_format.h"
#include "model/wire_enums.h"

namespace tidewake {

struct CaughtFish {
    uint16_t HashedId = 0; // of the species
    float ScaleFactor = 1; // its size, 1 for an average one
    float ScaleBonus = 0;  // part of it that the gear added
};

// What the server counts for it
struct FishCatch {
    CaughtFish Fish;
    int FishValue = 0; // coins, before the next two
    int SellPlus = 0;  // percent on top
    int Multiplier = 1;
    int FishScoreIncrease = 0;
    int XP = 0;

    int GetTotalCoins() const {
        float coins = float(SellPlus) / 100 * float(FishValue) + float(FishValue);
        return int(RoundToWhole(double(coins))) * Multiplier;
    }
};

}
