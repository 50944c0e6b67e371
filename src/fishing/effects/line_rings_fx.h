// While this player's hook waits for a bite, rings spread on the water around the line.
#pragma once

#include "engine/component.h"

namespace tidewake {

class GameContext;
class ParticlePrefab;
struct SpecialFXBank;

class LineRingsFX : public Component {
public:
    LineRingsFX& Setup(const GameContext& game, const SpecialFXBank& bank);

protected:
    void OnUpdate() override;

private:
    const GameContext* _game = nullptr;
    ParticlePrefab* _rings = nullptr;
    bool _isPlaying = false;
};

}
