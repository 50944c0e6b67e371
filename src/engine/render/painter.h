// Collects what all cameras of a frame see, and fills each pixel as seldom as it can: first, from front to back, what
// nothing shines through; then, from back to front, the rest of what is not hidden by it.
#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"

namespace tidewake {

class Renderer;

// What a camera looks at, and where its picture lands.
struct View {
    Vec2 Center;        // world
    Vec2 HalfSize;      // world
    float Rotation = 0; // of the camera, degrees
    float PixelsPerUnit = 1;
    Rect Pixels;              // of the screen or the target
    bool TopDown = false;     // off-screen targets keep their rows from the top
    bool ClearsMasks = false; // of the cameras before
    Color Background{0, 0, 0, 0};
    const SceneObject* Lit = nullptr;
    Color Light = WHITE; // of what is lit
};

class Painter {
public:
    // The texture stands in for the material's own.
    void Add(const Material& material, const std::shared_ptr<Texture>& texture, const WorldMatrix& world,
             const Mesh& mesh, Color tint);
    // One quad, the commonest case: corners counter-clockwise from the lower left, in the world.
    using Corners = std::array<Vec2, 4>;
    void AddQuad(const Material& material, const std::shared_ptr<Texture>& texture, const Corners& corners, Vec2 uvMin,
                 Vec2 uvMax, Color tint);
    bool Sees(const Corners& corners) const; // some of it may lie in the view

    void Shine() { _light = WHITE; } // the current renderer gives light itself, and is as bright at night as by day

    float PixelsPerUnit() const { return _views.back().PixelsPerUnit; }

private:
    friend class Graphics;

    struct GpuVertex {
        float X, Y, U, V;
        uint32_t Color;
        uint8_t Mode;
        uint8_t Size;   // of the texture: how often it is halved, in 32nds
        uint16_t Level; // the higher, the nearer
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
        uint32_t First = 0; // index
        uint32_t Count = 0;
    };

    struct Triangles {
        std::vector<Batch> Batches;
        std::vector<uint32_t> Indices;
    };

    struct Item {
        uint64_t Order; // far first, then by place in the tree
        const Renderer* Drawn;
    };

    void Collect(const SceneObject& scene);
    void Look(const View& view, uint32_t layers, uint64_t frame);
    void Draw(); // all that was looked at

    void AddRenderers(const SceneObject& object);
    void AddBackground();
    void AddTriangles(Triangles& to, const Material& material, const std::shared_ptr<Texture>& texture,
                      size_t firstVertex, std::span<const uint16_t> indices);
    // How often it is halved where so much of it covers so much of the world; see GpuVertex.
    uint8_t SizeOf(const Texture& texture, float uvArea, float area) const;
    bool Touches(Vec2 min, Vec2 max) const;

    std::vector<const Renderer*> _renderers; // of the whole scene, in tree order
    std::vector<Item> _items;
    std::vector<View> _views;
    Vec2 _viewMin, _viewMax; // of the latest
    bool _touched = false;   // something of the current renderer lies in the view
    Color _light = WHITE;    // on the current renderer
    uint64_t _frame = 0;

    Triangles _solid, _clear;
    std::vector<GpuVertex> _vertices;
    uint16_t _level = 1;
    std::vector<std::shared_ptr<Texture>> _held; // textures of the batches until they are drawn
};

}
