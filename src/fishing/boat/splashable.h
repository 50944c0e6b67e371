// Effects of moving entities on the surface of the water, which is at height 0.
#pragma once

#include "app/session/entities/entity.h"

namespace tidewake {

class WaterRenderer;

// Sends EMWaterSplash when its entity enters or leaves the water.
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
    std::optional<bool> _inWater; // empty before the first fixed step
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
    WaterRenderer* _water = nullptr; // lives until the session in the room ends
    std::optional<Vec3> _lastPosition;
};

}
