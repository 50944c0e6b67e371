// A pale rim around the fish on the player's own line, which looks like many others around it.
#pragma once

#include "engine/render/renderer.h"

namespace tidewake {

class FishRim : public Renderer {
public:
    FishRim& Setup(); // around the fish whose parts are its siblings

protected:
    void Draw(Painter& painter) const override;
    Bounds LocalBounds() const override { return {}; } // the fish is no larger for it
};

}
