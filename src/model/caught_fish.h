// Data of a caught fish, for menus that show it after the fish itself is gone.
#pragma once

#include "common/text_format.h"
#include "model/wire_enums.h"

namespace tidewake {

struct CaughtFish {
    uint16_t HashedId = 0; // of the species
    float ScaleFactor = 1; // size, from 1 to 2
    float ScaleBonus = 0;  // how far gear and upgrades have raised the size towards the maximum, from 0 to 1
};

// What the server gives the player for a catch
struct FishCatch {
    CaughtFish Fish;
    int FishValue = 0; // coins, before SellPlus and Multiplier
    int SellPlus = 0;  // percent added to the value
    int Multiplier = 1;
    int FishScoreIncrease = 0;
    int XP = 0;

    int GetTotalCoins() const {
        float coins = float(SellPlus) / 100 * float(FishValue) + float(FishValue);
        return int(RoundToWhole(double(coins))) * Multiplier;
    }
};

}
