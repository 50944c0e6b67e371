// How hard a hooked fish pulls, and when the line breaks.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct GameStageConfig;

enum class LineBreakReason : uint8_t { FishTooStrong, LineFullyExtended, PlayerReeling };

class LineTension {
public:
    struct Fish {
        int Rarity = 1;  // 1 common to 5 legendary
        float Scale = 1; // 1 to 2
        bool IsFighting = false, IsInWater = true;
    };
    LineTension(const GameStageConfig& stage, float surgeToleranceTickCount)
        : _stage(stage)
        , _surgeToleranceTickCount(surgeToleranceTickCount) {}

    float PullOf(const Fish& fish, bool isReeling, bool isExtended) const;
    void Tick(const Fish& fish, bool isReeling, bool isExtended);
    bool Broken() const { return _broken; }
    // Why the line broke. FishTooStrong if Broken() is false.
    LineBreakReason BrokeReason() const { return _brokeReason; }
    bool LineStrain() const { return TensionValue01() >= 1; }
    float TensionValue01() const; // 0 to 1; at 1, the line is strained
    float SurgeValue01() const;   // 0 to 1; at 1, the line is about to break

private:
    const GameStageConfig& _stage;
    float _surgeToleranceTickCount;
    float _smoothTension = 0;
    int _surgeTickCount = 0;
    LineBreakReason _brokeReason = LineBreakReason::FishTooStrong;
    bool _broken = false;
};

}
