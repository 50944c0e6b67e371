// Rain and what else falls on a world.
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

    Rect _world;
};

}
