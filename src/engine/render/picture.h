// A part of a texture that is drawn as one picture.
#pragma once

#include "engine/render/mesh.h"
#include "engine/render/texture.h"
#include "engine/vector.h"

namespace tidewake {

// Borders in pixels that keep their width when a picture is stretched.
struct Borders {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;
    bool operator==(const Borders&) const = default;
};

// A texture that many pictures share. It is loaded from its file when it is first drawn.
struct PicturePage {
    std::string Name;
    std::string File; // premultiplied RGBA, rows from the top, compressed with zstd
    int Width = 1, Height = 1;
    mutable std::shared_ptr<class Texture> Loaded;

    const std::shared_ptr<class Texture>& Texture() const; // plain white if the file is damaged, which is logged
    void UnloadIdle() const;                               // frees the texture if it wasn't used for some seconds
};

struct Picture {
    std::string Path; // the path by which Resources finds the picture, such as "Icons/iconShop"
    std::shared_ptr<const PicturePage> Page;
    Rect Pixels; // from the page's lower left corner
    float PixelsPerUnit = 100;
    Vec2 Pivot; // in pixels from the lower left corner of Pixels; may lie outside the picture
    class Borders Borders;
    std::optional<Color> Middle; // set if the whole area between the borders has this one colour
    Color Tint;                  // multiplies the colours of the texture
    bool IsRamp = false;         // true if Shape has all the colours, so that no texture is needed
    Mesh Shape;                  // the visible part, in units from the pivot; empty if a rectangle will do
    Mesh Core;                   // the parts of Shape that have the same opaque colour everywhere

    const std::shared_ptr<class Texture>& Texture() const { return Page->Texture(); }
    std::shared_ptr<class Texture> CutOut() const; // a new texture with only this picture, which can repeat
    Vec2 Size() const { return Vec2{Pixels.Width, Pixels.Height} / PixelsPerUnit; } // in world units
    Vec2 Corner() const { return -Pivot / PixelsPerUnit; }                          // lower left, from the pivot
    // Bends the picture into an arc, from its pivot to its right end, which turns by this angle. Returns where a point
    // of the picture moves.
    Vec2 Bent(Vec2 point, float degrees) const;
    // Texture coordinates of the lower left and the upper right corner
    Vec2 UvMin() const { return {Pixels.X / float(Page->Width), Pixels.Y / float(Page->Height)}; }
    Vec2 UvMax() const {
        return {(Pixels.X + Pixels.Width) / float(Page->Width), (Pixels.Y + Pixels.Height) / float(Page->Height)};
    }
};

}
