#pragma once

#include "engine/render/renderer.h"

namespace tidewake {

// Draws a mesh of its own, which may change at any time.
class MeshRenderer : public Renderer {
public:
    Mesh Shape;

protected:
    void Draw(Painter& painter) const override;
    Bounds LocalBounds() const override { return Shape.LocalBounds(); }
};

}
