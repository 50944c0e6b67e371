// Makes this player's own fight stand out. A light shines on the water around the hooked fish, and turns red when the
// line may break. The rest of the sea, with all other fish, gets darker. Water sprays up where the line cuts through
// the surface.
#pragma once

#include "engine/component.h"

namespace tidewake {

class EntityMessage;
class FishEntity;
class GameCameraController;
class MeshRenderer;
class ParticlePrefab;
struct EntityEvents;
struct SpecialFXBank;

class OwnFightFX : public Component {
public:
    OwnFightFX& Setup(const SpecialFXBank& bank, const GameCameraController& camera, EntityEvents& entityEvents);

protected:
    static constexpr int LATE_ORDER = 2; // after the camera has moved
    void OnLateUpdate() override;

private:
    void OnEntityMessage(const EntityMessage& message);
    void Spray();
    void ShapeLight();

    const GameCameraController* _camera = nullptr;
    MeshRenderer* _light = nullptr;
    ParticlePrefab* _spray = nullptr;
    Weak<FishEntity> _fish;
    Vec2 _middle;        // of the light
    float _radius = 0;   // of the light, in world units
    float _strength = 0; // of the light, from 0 to 1
    float _danger = 0;   // from 0 to 1, once the line is strained; turns the light red
    bool _sprays = false;
};

}
