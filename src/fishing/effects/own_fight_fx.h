// Makes this player's own fight stand out. It starts with a burst of light and drops at the fish's mouth, and an
// exclamation mark above the fisher. A light in the colour of the fish's rarity shines on the water around the hooked
// fish. The water and the floor around it get darker, but no fish does. While the fish pulls, they are darkest, water
// sprays up where the line cuts through the surface, and the fish leaves a wake. Each pull starts with a flash and a
// jet. The greatest fish sparkle. After the line has broken, the light follows the fish into the deep while it fades.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"
#include "model/wire_enums.h"

namespace tidewake {

class BoatEntity;
class EntityMessage;
class FishEntity;
class GameCameraController;
class MeshRenderer;
class ParticlePlayer;
class ParticlePrefab;
class WaterRenderer;
struct EntityEvents;
struct SpecialFXBank;

class OwnFightFX : public Component {
public:
    OwnFightFX& Setup(const SpecialFXBank& bank, const GameCameraController& camera, const WaterRenderer& water,
                      EntityEvents& entityEvents);

protected:
    static constexpr int LATE_ORDER = 2; // after the camera has moved
    void OnLateUpdate() override;

private:
    void OnEntityMessage(const EntityMessage& message);
    bool Escapes() const;
    void ShowBite(const BoatEntity& boat);
    void ShowPull();
    void ShapeLight();

    const SpecialFXBank* _bank = nullptr;
    const GameCameraController* _camera = nullptr;
    const WaterRenderer* _water = nullptr;
    MeshRenderer* _light = nullptr;
    ParticlePlayer* _player = nullptr;
    ParticlePrefab *_spray = nullptr, *_wake = nullptr, *_sparkles = nullptr;
    Weak<FishEntity> _fish;
    double _escapedAt = -INFINITY; // game time
    Vec2 _middle;                  // of the light
    float _radius = 0;             // of the light, in world units
    float _strength = 0;           // of the light, from 0 to 1
    float _pull = 0;               // rises from 0 to 1 while the fish pulls; makes the sea darker
    float _flash = 0; // falls from 1 to 0 after the fish has started to pull; makes the light larger and brighter
    bool _pulls = false, _leavesWake = false, _areSparklesOn = false;
    Rarity _rarity = Rarity::None; // of the fish
};

}
