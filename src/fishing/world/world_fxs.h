// Particle effects of the weather over the whole sea: rain, lightning, and gulls by day.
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
    void UpdateFXs(MeteoStatus status); // old effects stop, but their last particles stay until they fade
    void Spread(const std::shared_ptr<const struct ParticleEffect>& effect, float y, float z);

    Rect _world;
};

}
