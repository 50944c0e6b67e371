// Collects what all cameras see in a frame, and draws it so that each pixel is filled as few times as possible: first
// solid shapes, from front to back; then all others, from back to front, where no solid shape hides them.
#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"

namespace tidewake {

class Renderer;

// The part of the world that a camera sees, and the part of the screen on which it is drawn.
struct View {
    Vec2 Center;        // in the world
    Vec2 HalfSize;      // in world units
    float Rotation = 0; // of the camera, degrees
    float PixelsPerUnit = 1;
    Rect Pixels;              // the part of the screen or target to draw on
    bool TopDown = false;     // the first row is the top one, as in off-screen targets
    bool ClearsMasks = false; // removes the stencil masks that earlier cameras have drawn
    Color Background{0, 0, 0, 0};
    const SceneObject* Lit = nullptr;
    Color Light = WHITE; // colour of the light on Lit and everything below it
};

class Painter {
public:
    // Adds a mesh. The texture replaces that of the material.
    void Add(const Material& material, const std::shared_ptr<Texture>& texture, const WorldMatrix& world,
             const Mesh& mesh, Color tint);
    // Adds a single quad, the most common shape. The corners are in the world, counter-clockwise from the lower left.
    using Corners = std::array<Vec2, 4>;
    void AddQuad(const Material& material, const std::shared_ptr<Texture>& texture, const Corners& corners, Vec2 uvMin,
                 Vec2 uvMax, Color tint);
    bool Sees(const Corners& corners) const; // true if a part of the quad may be in view

    Color Light() const { return _light; } // on the current renderer
    void Shine() { _light = WHITE; }       // the current renderer glows: it is as bright at night as by day

    float PixelsPerUnit() const { return _views.back().PixelsPerUnit; }

private:
    friend class Graphics;

    struct GpuVertex {
        float X, Y, U, V;
        uint32_t Color;
        uint8_t Mode;
        uint8_t Size;   // mipmap level of the texture, in 32nds
        uint16_t Level; // depth; higher levels are nearer
    };

    struct State {
        ShaderKind Kind = ShaderKind::Sprite;
        StencilState Stencil;
        uint32_t Texture = 0, Font = 0;
        uint32_t View = 0;
        bool operator==(const State&) const = default;
    };

    struct Batch {
        class State State;
        uint32_t First = 0; // position in Indices
        uint32_t Count = 0;
    };

    struct Triangles {
        std::vector<Batch> Batches;
        std::vector<uint32_t> Indices;
    };

    struct Item {
        uint64_t Order; // far renderers first, then by position in the scene tree
        const Renderer* Drawn;
    };

    void Collect(const SceneObject& scene);
    void Look(const View& view, uint32_t layers, uint64_t frame);
    void Draw(); // draws everything that Look has collected

    void AddRenderers(const SceneObject& object);
    void AddBackground();
    void AddTriangles(Triangles& to, const Material& material, const std::shared_ptr<Texture>& texture,
                      size_t firstVertex, std::span<const uint16_t> indices);
    // Returns the mipmap level, in 32nds, at which to draw uvArea of the texture on this area of the world.
    uint8_t SizeOf(const Texture& texture, float uvArea, float area) const;
    bool Touches(Vec2 min, Vec2 max) const;

    std::vector<const Renderer*> _renderers; // of the whole scene, in tree order
    std::vector<Item> _items;
    std::vector<View> _views;
    Vec2 _viewMin, _viewMax; // the part of the world that the latest view shows
    bool _touched = false;   // a part of the current renderer is in view
    Color _light = WHITE;    // on the current renderer
    uint64_t _frame = 0;

    Triangles _solid, _clear;
    std::vector<GpuVertex> _vertices;
    uint16_t _level = 1;
    std::vector<std::shared_ptr<Texture>> _held; // keeps textures alive until they are drawn
};

}
