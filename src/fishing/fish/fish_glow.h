// Motes of its element that hover around a special fish. One renderer draws them all: an object each would cost more
// than the fish itself.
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
    Bounds LocalBounds() const override { return {}; } // the fish is no larger for it

private:
    const Picture* _mote = nullptr;
    std::vector<Vec2> _pivots; // from the middle of the body
    float _phase = 0;          // seconds, so that no two fish glow in step
};

}
