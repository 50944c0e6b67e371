#pragma once

#include "engine/render/renderer.h"

namespace tidewake {

// Draws a mesh of its own, which may change at any time.
class MeshRenderer : public Renderer {
public:
    Mesh Plain; // drawn first, in the colours of its corners alone, which costs far less than a texture
    Mesh Shape;

protected:
    void Draw(Painter& painter) const override;
    Bounds LocalBounds() const override {
        Bounds bounds = Plain.LocalBounds();
        bounds.Add(Shape.LocalBounds());
        return bounds;
    }
};

}
