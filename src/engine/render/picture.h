// A rectangle of a texture that is drawn as one thing.
#pragma once

#include "engine/render/texture.h"
#include "engine/vector.h"

namespace tidewake {

// Fixed lengths of a nine-slice, in pixels.
struct Borders {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;
    bool operator==(const Borders&) const = default;
};

struct Picture {
    std::string Path;                      // as in the registry, without a final "Prefab"
    std::shared_ptr<class Texture> Texture; // none while its page is not loaded
    Rect Pixels;                           // from the texture's lower left corner
    float PixelsPerUnit = 100;
    Vec2 Pivot;                            // in pixels from the rectangle's lower left corner; may lie outside
    class Borders Borders;

    Vec2 Size() const { return Vec2{Pixels.Width, Pixels.Height} / PixelsPerUnit; } // in units
    Vec2 Corner() const { return -Pivot / PixelsPerUnit; }                          // lower left, from the pivot
    // Texture coordinates of the lower left and the upper right corner
    Vec2 UvMin() const { return {Pixels.X / float(Texture->Width()), Pixels.Y / float(Texture->Height())}; }
    Vec2 UvMax() const {
        return {(Pixels.X + Pixels.Width) / float(Texture->Width()), (Pixels.Y + Pixels.Height) / float(Texture->Height())};
    }
};

}
