#pragma once

#include "engine/render/renderer.h"

namespace tidewake {

// Draws its own meshes, which may be changed at any time.
class MeshRenderer : public Renderer {
public:
    Mesh Plain; // drawn first and without a texture, which is much faster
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
