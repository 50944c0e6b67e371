// Tilts and lowers a boat towards the fish that pulls at its line, the more the stronger the fish is. This changes only
// what is drawn: the camera and the physics see the boat as if it didn't lean.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class BoatEntity;
class FishEntity;
class ParticlePrefab;
class SceneObject;

class BoatLean : public Component {
public:
    BoatLean& Setup(const BoatEntity& boat, SceneObject& pivot);

protected:
    static constexpr int LATE_ORDER = 1;
    void OnFixedUpdate() override;
    void OnLateUpdate() override;

private:
    void Jolt(float side);
    void StandUp();

    const BoatEntity* _boat = nullptr;
    SceneObject* _pivot = nullptr;
    ParticlePrefab* _splash = nullptr; // created for the first strong fish
    Weak<FishEntity> _pulls;           // the fish that has already pulled
    float _mostAngle = 0;              // degrees
    float _angle = 0, _turning = 0;    // degrees, and degrees per second
    float _depth = 0, _sinking = 0;    // world units, and world units per second
    bool _leans = false;               // true from the late update until the frame has been drawn
    Vec3 _uprightPosition;
    float _uprightRotation = 0;
};

}
