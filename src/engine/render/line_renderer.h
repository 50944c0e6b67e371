#pragma once

#include "engine/render/renderer.h"

namespace tidewake {

// A textured line through points in the world, as wide on every screen. Its own placement plays no part, but for z.
class LineRenderer : public Renderer {
public:
    std::vector<Vec2> Points;
    float PixelWidth = 5;
    float MostWidth = INFINITY; // world units: on a screen of few pixels a line would be a pole
    Color Tint;
    float TextureLength = 1; // world units that one repetition of the texture covers

protected:
    void Draw(Painter& painter) const override;
    Bounds LocalBounds() const override;

private:
    mutable Mesh _strip; // kept, so that a frame allocates nothing
};

}
