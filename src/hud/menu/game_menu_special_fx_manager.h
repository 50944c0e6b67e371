// Plays the particle effects of a game's menus: stamps, coins, stars and fireworks.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class ParticlePlayer;
class ParticlePrefab;
struct FXTemplate;
struct GameMenuEvents;
struct SpecialFXBank;

class GameMenuSpecialFXManager : public Component {
public:
    GameMenuSpecialFXManager& Setup(const SpecialFXBank& bank, GameMenuEvents& events);
    void PlayParticleFX(const FXTemplate& effect, Vec3 position); // a world position
    void EndImpacts(); // call when a screen closes, to end its rays and confetti
    const SpecialFXBank& Bank() const { return *_bank; }

private:
    void PlayImpactFX(int intensityLevel, Vec3 position);
    void PlayStarPopFX(int star, Vec3 position);
    Task SpawnFireworkCR(Vec3 position);

    const SpecialFXBank* _bank = nullptr;
    ParticlePlayer* _particlePlayer = nullptr;
    std::vector<Weak<ParticlePrefab>> _impacts; // rays and confetti that have started since a screen was last closed
};

}
