// Collects the triangles of one camera and draws neighbours with equal state together.
#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"

namespace tidewake {

class Renderer;

// Where a camera's picture lands.
struct View {
    Vec2 Center;        // world
    Vec2 HalfSize;      // world
    float Rotation = 0; // of the camera, degrees
    float PixelsPerUnit = 1;
    bool TopDown = false; // off-screen targets keep their rows from the top
    const SceneObject* Lit = nullptr;
    Color Light = WHITE; // of what is lit
};

class Painter {
public:
    void Add(const Material& material, const WorldMatrix& world, const Mesh& mesh, float alpha);
    // One quad, the commonest case: corners counter-clockwise from the lower left, in the world. The texture stands in
    // for the material's own.
    using Corners = std::array<Vec2, 4>;
    void AddQuad(const Material& material, const std::shared_ptr<Texture>& texture, const Corners& corners, Vec2 uvMin,
                 Vec2 uvMax, Color tint);
    bool Sees(const Corners& corners) const; // some of it may lie in the view

    float PixelsPerUnit() const { return _view.PixelsPerUnit; }

private:
    friend class Graphics;

    struct GpuVertex {
        float X, Y, U, V;
        uint32_t Color;
        uint32_t Mode;
    };

    struct State {
        ShaderKind Kind = ShaderKind::Sprite;
        StencilState Stencil;
        uint32_t Texture = 0, Font = 0;
        bool operator==(const State&) const = default;
    };

    struct Batch {
        class State State;
        uint32_t First = 0; // index
        uint32_t Count = 0;
    };

    struct Item {
        uint64_t Order; // far first, then by place in the tree
        const Renderer* Drawn;
    };

    void Collect(const SceneObject& object);
    void Draw(uint32_t layers, const View& view, uint64_t frame);
    void Flush();
    Batch& Begin(const Material& material, const std::shared_ptr<Texture>& main);
    bool Touches(Vec2 min, Vec2 max) const;

    View _view;
    Vec2 _viewMin, _viewMax;
    bool _touched = false; // something of the current renderer lies in the view
    Color _light = WHITE;  // on the current renderer
    uint64_t _frame = 0;
    std::vector<const Renderer*> _renderers; // of the whole scene, in tree order
    std::vector<Item> _items;
    std::vector<Batch> _batches;
    std::vector<GpuVertex> _vertices;
    std::vector<uint32_t> _indices;
    std::vector<std::shared_ptr<Texture>> _held; // textures of the batches until they are drawn
};

}
