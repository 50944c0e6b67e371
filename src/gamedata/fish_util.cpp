#include "gamedata/fish_util.h"

#include "common/text_format.h"
#include "engine/log.h"
#include "gamedata/fish_database.h"
#include "gamedata/game_stage_database.h"

namespace tidewake {

Rating FishUtil::ComputeRatingFromFactor(float scale) {
    // A factor of exactly 2 is still an S.
    return Rating(std::min(int(Rating::S), int(5 * std::clamp(scale - 1, 0.0f, 1.0f))));
}

int FishUtil::FullHitPoints(const FishConfig& species, float scaleFactor, const GameStageConfig& stage) {
    return int(RoundToWhole(double(species.FishPower) * scaleFactor + stage.FishPowerBoost));
}

int FishUtil::FishScaleFloatToInt(float scale) {
    return int(RoundToWhole(double(scale * float(FishScaleFloatToIntPrecision))));
}

int FishUtil::GetFishScore(float scaleFactor) {
    if (scaleFactor >= FishScaleMin && scaleFactor <= FishScaleMax) return FishScaleFloatToInt(scaleFactor);
    LogWarning("GetFishScore() can't handle this fish scale: " + TextArg(scaleFactor).Format(""));
    return FishScaleFloatToIntPrecision;
}

}
