// A rectangle of a texture that is drawn as one thing.
#pragma once

#include "engine/render/mesh.h"
#include "engine/render/texture.h"
#include "engine/vector.h"

namespace tidewake {

// Fixed lengths of a nine-slice, in pixels.
struct Borders {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;
    bool operator==(const Borders&) const = default;
};

// A texture that many pictures share. It is read from its file when first drawn.
struct PicturePage {
    std::string Name;
    std::string File; // raw premultiplied RGBA, rows from the top
    int Width = 1, Height = 1;
    mutable std::shared_ptr<class Texture> Loaded;

    const std::shared_ptr<class Texture>& Texture() const; // plain white, with a line in the log, when damaged
    void UnloadIdle() const;                               // when nobody holds it or has drawn it for some seconds
};

struct Picture {
    std::string Path; // as in the registry, without a final "Prefab"
    std::shared_ptr<const PicturePage> Page;
    Rect Pixels; // from the page's lower left corner
    float PixelsPerUnit = 100;
    Vec2 Pivot; // in pixels from the rectangle's lower left corner; may lie outside
    class Borders Borders;
    std::optional<Color> Middle; // the one colour between its borders
    Color Tint;                  // the light it is seen in
    bool IsRamp = false;         // the colours of its shape say it all, without the texture
    Mesh Shape; // what of it is not clear, in units around its pivot; none where a rectangle does as well
    Mesh Core;  // what of it has one solid colour

    const std::shared_ptr<class Texture>& Texture() const { return Page->Texture(); }
    std::shared_ptr<class Texture> CutOut() const; // a copy that holds this picture alone, and repeats
    Vec2 Size() const { return Vec2{Pixels.Width, Pixels.Height} / PixelsPerUnit; } // in units
    Vec2 Corner() const { return -Pivot / PixelsPerUnit; }                          // lower left, from the pivot
    // Texture coordinates of the lower left and the upper right corner
    Vec2 UvMin() const { return {Pixels.X / float(Page->Width), Pixels.Y / float(Page->Height)}; }
    Vec2 UvMax() const {
        return {(Pixels.X + Pixels.Width) / float(Page->Width), (Pixels.Y + Pixels.Height) / float(Page->Height)};
    }
};

}
