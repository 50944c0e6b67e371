// Ends each won fight with a leap: the fish shoots out of the water, turns over in a burst of light and drops into the
// boat. The splash grows with the fish, and the light has the colour of the fish's rarity. Only a picture of the fish
// leaps, because the server removes the fish itself as soon as it has counted the catch.
#pragma once

#include "engine/component.h"

namespace tidewake {

class BoatEntity;
class EntityMessage;
class FishEntity;
class GameCameraController;
class ParticlePlayer;
struct EntityEvents;
struct SpecialFXBank;

class LandingFX : public Component {
public:
    LandingFX& Setup(const SpecialFXBank& bank, const GameCameraController& camera, EntityEvents& entityEvents);

private:
    void OnEntityMessage(const EntityMessage& message);
    Task LeapCR(Weak<BoatEntity> boat, Weak<FishEntity> fish);

    const SpecialFXBank* _bank = nullptr;
    const GameCameraController* _camera = nullptr;
    ParticlePlayer* _player = nullptr;
};

}
