// Glowing motes around a special fish, drawn in the style of its element. One renderer draws them all, because a scene
// object for each would cost more than the fish itself.
#pragma once

#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "model/wire_enums.h"

namespace tidewake {

class FishGlow : public Renderer {
public:
    FishGlow& Setup(const char* fishId, Element element);

protected:
    void Draw(Painter& painter) const override;
    Bounds LocalBounds() const override { return {}; } // the motes don't count towards the fish's size

private:
    const Picture* _mote = nullptr;
    std::vector<Vec2> _pivots; // points around which the motes move, relative to the middle of the body
    float _phase = 0;          // random, so that no two fish glow in step
};

}
