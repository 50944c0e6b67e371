// A pale rim around the fish on this player's line, so that it stands out from similar fish.
#pragma once

#include "engine/render/renderer.h"

namespace tidewake {

class FishRim : public Renderer {
public:
    FishRim& Setup(); // this object's siblings must be the parts of the fish

protected:
    void Draw(Painter& painter) const override;
    Bounds LocalBounds() const override { return {}; } // the rim doesn't count towards the fish's size
};

}
