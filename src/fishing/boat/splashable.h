// What couples moving things to the surface of the water, which lies at height 0.
#pragma once

#include "app/session/entities/entity.h"

namespace tidewake {

class WaterRenderer;

// Tells when its entity enters or leaves the water.
class Splashable : public Component {
public:
    Splashable& Setup(Entity& entity) {
        _entity = &entity;
        return *this;
    }
    bool IsInWater() const { return Object().Position().Y < 0; }

protected:
    void OnFixedUpdate() override;

private:
    Entity* _entity = nullptr;
    std::optional<bool> _inWater; // nothing before the first step
    Vec3 _lastPosition;
};

// Pushes the surface down where a boat passes.
class BoatWave : public Component {
public:
    BoatWave& Setup(WaterRenderer& water) {
        _water = &water;
        return *this;
    }

protected:
    void OnFixedUpdate() override;

private:
    WaterRenderer* _water = nullptr; // lives as long as the game
    std::optional<Vec3> _lastPosition;
};

}
