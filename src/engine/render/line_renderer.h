#pragma once

#include "engine/render/renderer.h"

namespace tidewake {

// A textured line through points in the world. It has the same width in pixels on every screen. Of the object's
// position, only z counts: it decides what the line covers.
class LineRenderer : public Renderer {
public:
    std::vector<Vec2> Points;
    float PixelWidth = 5;
    float MostWidth = INFINITY; // limit in world units; otherwise lines look too thick on small screens
    Color Tint;
    float TextureLength = 1; // world units that one repetition of the texture covers

protected:
    void Draw(Painter& painter) const override;
    Bounds LocalBounds() const override;

private:
    mutable Mesh _strip; // kept, so that drawing needs no new memory
};

}
