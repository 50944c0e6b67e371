// What the weather brings to a whole world: rain that falls on the water, gulls in fair air.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"
#include "model/wire_enums.h"

namespace tidewake {

class EnvironmentManager;

class WorldFXs : public Component {
public:
    WorldFXs& Setup(EnvironmentManager& environmentManager, Rect world);

private:
    void UpdateFXs(MeteoStatus status); // the old ones run out by themselves
    void Spread(const std::shared_ptr<const struct ParticleEffect>& effect, float y, float z);

    Rect _world;
};

}
