// The size of a fish is a factor from 1 to 2, which scales the length of its species. These functions turn it into a
// rating, a whole number or hit points.
#pragma once

#include "model/wire_enums.h"

namespace tidewake {

struct FishConfig;
struct GameStageConfig;

struct FishUtil {
    static constexpr int FishScaleFloatToIntPrecision = 1'000'000;
    static constexpr float FishScaleMin = 1, FishScaleMax = 2;

    static Rating ComputeRatingFromFactor(float scale); // D from size 1, C from 1.2, B from 1.4, A from 1.6, S from 1.8
    static float DrawnScale(float scaleFactor) { return 0.75f * std::sqrt(scaleFactor); } // scale of the drawn fish
    static int FullHitPoints(const FishConfig& species, float scaleFactor, const GameStageConfig& stage);
    static int FishScaleFloatToInt(float scale);
    static float FishScaleIntToFloat(int scale) { return float(scale * 0.000001); }
    // Bonus for the level of a species: 0 leaves the size of a fish as it is, and 1 makes it the largest possible.
    static float GetFishSizeBonus(int level) { return float(level) * 0.05f; }
    // What the largest catch of a species adds to the fisher score: from 1 for a D to 5 for an S; 0 without a catch.
    static int GetFisherScore(float scaleFactor) {
        return scaleFactor > 0 ? int(ComputeRatingFromFactor(scaleFactor)) + 1 : 0;
    }
    // Returns the size as a whole number. A factor outside 1 to 2 logs a warning and counts as the smallest size.
    static int GetFishScore(float scaleFactor);
};

}
