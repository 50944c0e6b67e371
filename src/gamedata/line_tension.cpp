#include "gamedata/line_tension.h"

#include "engine/vector.h"
#include "gamedata/game_stage_database.h"

namespace tidewake {

float LineTension::PullOf(const Fish& fish, bool isReeling, bool isExtended) const {
    float pull = 0.5f * (_stage.FLCBaseFishPower + _stage.FLCExtraPowerPerRarityLevel * float(fish.Rarity - 1) +
                         _stage.FLCExtraPowerForScaleFactor * (fish.Scale - 1));
    if (!fish.IsInWater) return pull;
    if (fish.IsFighting) return isReeling || isExtended ? pull * 2 : pull;
    return isReeling ? std::min(pull, _stage.FLCMaxTension) : pull * 0.5f;
}

void LineTension::Tick(const Fish& fish, bool isReeling, bool isExtended) {
    float pull = PullOf(fish, isReeling, isExtended);
    _smoothTension = Lerp(_smoothTension, pull, 0.1f);
    bool strains = _smoothTension > _stage.FLCMaxTension;
    if (strains)
        ++_surgeTickCount;
    else if (pull <= _stage.FLCMaxTension) {
        _surgeTickCount = std::max(0, _surgeTickCount - 1);
        return;
    }
    if ((isReeling || isExtended) && fish.IsInWater && _surgeToleranceTickCount < float(_surgeTickCount)) {
        _brokeReason = isExtended ? LineBreakReason::LineFullyExtended : LineBreakReason::PlayerReeling;
        _broken = true;
    }
}

static float Share(float value, float whole) { return whole > 0 ? std::clamp(value / whole, 0.f, 1.f) : 0; }
float LineTension::TensionValue01() const { return Share(_smoothTension, _stage.FLCMaxTension); }
float LineTension::SurgeValue01() const { return Share(float(_surgeTickCount), _surgeToleranceTickCount); }

}
