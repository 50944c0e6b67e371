// Tension of this player's fishing line, updated each fixed step.
#pragma once

#include "gamedata/line_tension.h"

namespace tidewake {

class GameContext;
class HookEntity;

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
