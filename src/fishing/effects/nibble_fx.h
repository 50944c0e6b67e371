// Shows that something goes on while this player's hook waits in the water: rings spread around the line, and fish that
// happen to be near come to the bait, nudge it and swim back. This changes only how the fish are drawn. The server
// decides which fish bites, and when.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class FishEntity;
class GameContext;
class HookEntity;
class ParticlePlayer;
struct SpecialFXBank;

class NibbleFX : public Component {
public:
    NibbleFX& Setup(const GameContext& game, const SpecialFXBank& bank);

protected:
    void OnUpdate() override;

private:
    void FindFish(HookEntity& hook);
    void MoveFish(HookEntity* hook);
    void ShowRing(const HookEntity& hook, float size);

    const GameContext* _game = nullptr;
    const SpecialFXBank* _bank = nullptr;
    ParticlePlayer* _player = nullptr;
    Weak<FishEntity> _fish; // the fish that comes to the bait
    Vec2 _way;              // from its mouth, as the server moves it, to the bait
    float _distance = 0;    // length of this way when the fish set out
    float _time = 0;        // seconds since it set out
    double _nextAt = 0;     // game time from which the next fish may come
    double _nextRingAt = 0; // game time
};

}
