#include "engine/render/painter.h"

#include "engine/render/programs.h"
#include "engine/render/renderer.h"

#include <epoxy/gl.h>

namespace tidewake {

namespace {

uint32_t Byte(float value) { return uint32_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); }

// Premultiplied, as everything that reaches the graphics card. Without alpha a colour only adds light.
uint32_t Pack(Color color, bool additive) {
    float a = std::clamp(color.A, 0.f, 1.f);
    return Byte(color.R * a) | Byte(color.G * a) << 8 | Byte(color.B * a) << 16 | (additive ? 0 : Byte(a) << 24);
}

}

void Painter::Collect(const SceneObject& object) {
    if (!object.IsActiveInScene()) return;
    for (auto& component : object.Components())
        if (component->_draws && component->_runs) _renderers.push_back(static_cast<const Renderer*>(component.get()));
    for (auto& child : object.Children()) Collect(*child);
}

void Painter::Draw(uint32_t layers, const View& view, uint64_t frame) {
    _view = view;
    _frame = frame;
    // A turned view is as large as the circle around it: cutting off too little is harmless.
    Vec2 reach = view.Rotation == 0 ? view.HalfSize : Vec2{view.HalfSize.Length(), view.HalfSize.Length()};
    _viewMin = view.Center - reach;
    _viewMax = view.Center + reach;

    _items.clear();
    for (const Renderer* renderer : _renderers) {
        const SceneObject& object = renderer->Object();
        if (!(layers >> object.Layer() & 1) || !renderer->_visible || !renderer->_material) continue;
        // Sums of depths along the tree jitter, so depth counts in thousandths.
        auto depth = int32_t(std::lround(std::clamp(object.WorldPosition().Z, -1e6f, 1e6f) * 1000));
        _items.push_back({uint64_t(uint32_t(INT32_MAX - int64_t(depth))) << 32 | uint32_t(_items.size()), renderer});
    }
    auto before = [](const Item& a, const Item& b) { return a.Order < b.Order; };
    if (!std::is_sorted(_items.begin(), _items.end(), before)) std::sort(_items.begin(), _items.end(), before);

    for (const Item& item : _items) {
        _touched = false;
        _light = view.Lit && item.Drawn->Object().IsBelow(*view.Lit) ? view.Light : WHITE;
        item.Drawn->Draw(*this);
        if (_touched) item.Drawn->_drawnFrame = frame;
    }
    Flush();
}

bool Painter::Touches(Vec2 min, Vec2 max) const {
    return max.X >= _viewMin.X && min.X <= _viewMax.X && max.Y >= _viewMin.Y && min.Y <= _viewMax.Y;
}

Painter::Batch& Painter::Begin(const Material& material, const std::shared_ptr<Texture>& main) {
    const auto& font = material.FontTexture();
    State state{material.Kind(), material.Stencil(), main ? main->Handle() : 0, font ? font->Handle() : 0};
    if (_batches.empty() || !(_batches.back().State == state)) {
        _batches.push_back({state, uint32_t(_indices.size()), 0});
        if (main) {
            main->Touch(_frame);
            _held.push_back(main);
        }
        if (font) _held.push_back(font);
    }
    return _batches.back();
}

bool Painter::Sees(const Corners& corners) const {
    auto [left, right] = std::minmax({corners[0].X, corners[1].X, corners[2].X, corners[3].X});
    auto [bottom, top] = std::minmax({corners[0].Y, corners[1].Y, corners[2].Y, corners[3].Y});
    return Touches({left, bottom}, {right, top});
}

void Painter::AddQuad(const Material& material, const std::shared_ptr<Texture>& texture, const Corners& corners,
                      Vec2 uvMin, Vec2 uvMax, Color tint) {
    if (!Sees(corners)) return;
    _touched = true;
    if (tint.A * material.Tint().A <= 0) return; // faded out

    Batch& batch = Begin(material, texture);
    Vec2 scale = material.TextureScale();
    uvMin = uvMin * scale;
    uvMax = uvMax * scale;
    uint32_t color = Pack(tint * material.Tint() * _light, material.IsAdditive());
    auto first = uint32_t(_vertices.size());
    _vertices.push_back({corners[0].X, corners[0].Y, uvMin.X, uvMin.Y, color, 0});
    _vertices.push_back({corners[1].X, corners[1].Y, uvMax.X, uvMin.Y, color, 0});
    _vertices.push_back({corners[2].X, corners[2].Y, uvMax.X, uvMax.Y, color, 0});
    _vertices.push_back({corners[3].X, corners[3].Y, uvMin.X, uvMax.Y, color, 0});
    for (uint32_t i : {0, 1, 2, 0, 2, 3}) _indices.push_back(first + i);
    batch.Count += 6;
}

void Painter::Add(const Material& material, const WorldMatrix& world, const Mesh& mesh, float alpha) {
    if (mesh.Indices.empty()) return;
    auto first = uint32_t(_vertices.size());
    Color color = material.Tint() * _light;
    color.A *= alpha;
    Vec2 scale = material.TextureScale();
    Bounds bounds;
    for (const Vertex& vertex : mesh.Vertices) {
        Vec2 at = world.Apply(vertex.Position);
        bounds.Add(at);
        _vertices.push_back({at.X, at.Y, vertex.Uv.X * scale.X, vertex.Uv.Y * scale.Y,
                             Pack(vertex.Color * color, material.IsAdditive()), vertex.Mode});
    }
    bool touches = Touches(bounds.Min, bounds.Max);
    _touched |= touches;
    if (!touches || color.A <= 0) {
        _vertices.resize(first);
        return;
    }
    Batch& batch = Begin(material, material.MainTexture());
    for (uint16_t index : mesh.Indices) _indices.push_back(first + index);
    batch.Count += uint32_t(mesh.Indices.size());
}

void Painter::Flush() {
    if (!_batches.empty()) {
        Programs& programs = Programs::Get();
        programs.Upload(_vertices.data(), _vertices.size() * sizeof(GpuVertex), _indices.data(),
                        _indices.size() * sizeof(uint32_t), sizeof(GpuVertex));
        ShaderKind bound = ShaderKind::COUNT;
        uint32_t texture = UINT32_MAX, font = UINT32_MAX;
        for (const Batch& batch : _batches) {
            const State& state = batch.State;
            if (state.Kind != bound) programs.Use(bound = state.Kind, _view);
            if (state.Texture != texture) programs.BindTexture(0, texture = state.Texture);
            if (state.Font != font) programs.BindTexture(1, font = state.Font);
            // A mask first marks its shape, then leaves its colour there and nowhere else: what it holds covers it
            // wholly.
            if (state.Stencil.IsMask()) {
                programs.BeginMask(state.Stencil);
                programs.DrawTriangles(batch.First, batch.Count);
                programs.EndMask();
            }
            programs.DrawInside(state.Stencil.Id);
            programs.DrawTriangles(batch.First, batch.Count);
        }
        programs.DrawInside(0);
    }
    _batches.clear();
    _vertices.clear();
    _indices.clear();
    _held.clear();
}

}
