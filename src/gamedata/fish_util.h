// The size of a fish: a factor from 1 to 2 on the length of its species, as a grade and as a whole number, and how
// strong it makes the fish.
#pragma once

#include "model/wire_enums.h"

namespace tidewake {

struct FishConfig;
struct GameStageConfig;

struct FishUtil {
    static constexpr int FishScaleFloatToIntPrecision = 1'000'000;
    static constexpr float FishScaleMin = 1, FishScaleMax = 2;

    static Rating ComputeRatingFromFactor(float scale); // D from 1, C from 1.2 … S from 1.8 to 2
    static float DrawnScale(float scaleFactor) { return 0.75f * std::sqrt(scaleFactor); } // of its drawing, in the sea
    static int FullHitPoints(const FishConfig& species, float scaleFactor, const GameStageConfig& stage);
    static int FishScaleFloatToInt(float scale);
    static float FishScaleIntToFloat(int scale) { return float(scale * 0.000001); }
    static float GetFishSizeBonus(int level) { return float(level) * 0.05f; } // how much nearer to the largest scale
    // What the largest one caught adds to the fisher score: 1 for a D to 5 for an S, nothing when there is none.
    static int GetFisherScore(float scaleFactor) {
        return scaleFactor > 0 ? int(ComputeRatingFromFactor(scaleFactor)) + 1 : 0;
    }
    static int GetFishScore(float scaleFactor); // the whole number; a warning and the smallest for any other factor
};

}
