// How hard the fish on the own line pulls, and when the line breaks. One step a fixed step.
#pragma once

#include "app/session/entities/entity_messages.h"

namespace tidewake {

struct GameStageConfig;

// The rules alone, without a scene.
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

    void Tick(const Fish& fish, bool isReeling, bool isExtended);
    bool Broken() const { return _broken; }
    LineBreakReason BrokeReason() const { return _brokeReason; } // a fish's own doing unless the line gave way
    bool LineStrain() const { return TensionValue01() >= 1; }
    float TensionValue01() const; // 1: at the limit
    float SurgeValue01() const;   // 1: about to break

private:
    float PullOf(const Fish& fish, bool isReeling, bool isExtended) const;

    const GameStageConfig& _stage;
    float _surgeToleranceTickCount;
    float _smoothTension = 0;
    int _surgeTickCount = 0;
    LineBreakReason _brokeReason = LineBreakReason::FishTooStrong;
    bool _broken = false;
};

class FishingLineController {
public:
    FishingLineController(GameContext& gameContext, HookEntity& hook);

    void Tick();
    bool Broken() const { return _tension.Broken(); }
    LineBreakReason BrokeReason() const { return _tension.BrokeReason(); }
    bool LineStrain() const { return _tension.LineStrain(); }
    float TensionValue01() const { return _tension.TensionValue01(); }
    float SurgeValue01() const { return _tension.SurgeValue01(); }

private:
    HookEntity& _hook;
    LineTension _tension;
};

}
