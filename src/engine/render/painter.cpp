#include "engine/render/painter.h"

#include "engine/render/renderer.h"
#include "engine/render/shaders.h"

#include <epoxy/gl.h>

namespace tidewake {

namespace {

uint32_t Byte(float value) { return uint32_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); }

constexpr uint16_t QUAD[] = {0, 1, 2, 0, 2, 3};
// GpuVertex::Level has only 16 bits. Once _level has reached this limit, opaque meshes are drawn from back to front,
// like transparent ones.
constexpr uint16_t LAST_LEVEL = 65000;

ShaderKind KindOf(const Material& material, const std::shared_ptr<Texture>& texture) {
    ShaderKind kind = material.Kind();
    if (!texture && (kind == ShaderKind::Sprite || kind == ShaderKind::Mask)) return ShaderKind::Plain;
    return texture && kind == ShaderKind::Text ? ShaderKind::Sprite : kind; // inline pictures of texts are sprites
}

float AreaOf(Vec2 a, Vec2 b, Vec2 c) { // twice the area of this triangle
    return std::abs((b.X - a.X) * (c.Y - a.Y) - (c.X - a.X) * (b.Y - a.Y));
}

// Multiplies the colour by its alpha, as the graphics card needs it. Additive colours get an alpha of 0, so that they
// only add light.
uint32_t Pack(Color color, bool additive) {
    float a = std::clamp(color.A, 0.f, 1.f);
    return Byte(color.R * a) | Byte(color.G * a) << 8 | Byte(color.B * a) << 16 | (additive ? 0 : Byte(a) << 24);
}

}

void Painter::Collect(const SceneObject& scene) {
    _renderers.clear();
    AddRenderers(scene);
}

void Painter::AddRenderers(const SceneObject& object) {
    if (!object.IsActiveInScene()) return;
    for (auto& component : object.Components())
        if (component->_draws && component->_runs) _renderers.push_back(static_cast<const Renderer*>(component.get()));
    for (auto& child : object.Children()) AddRenderers(*child);
}

void Painter::Look(const View& view, uint32_t layers, uint64_t frame) {
    _views.push_back(view);
    _frame = frame;
    // A rotated view is treated as the circle around it. Drawing a bit too much does no harm.
    Vec2 reach = view.Rotation == 0 ? view.HalfSize : Vec2{view.HalfSize.Length(), view.HalfSize.Length()};
    _viewMin = view.Center - reach;
    _viewMax = view.Center + reach;
    if (view.Background.A > 0) AddBackground();

    _items.clear();
    for (const Renderer* renderer : _renderers) {
        const SceneObject& object = renderer->Object();
        if (!(layers >> object.Layer() & 1) || !renderer->_visible || !renderer->_material) continue;
        // World depths are sums along the tree, with rounding errors, so they are compared in thousandths.
        auto depth = int32_t(std::lround(std::clamp(object.WorldPosition().Z, -1e6f, 1e6f) * 1000));
        _items.push_back({uint64_t(uint32_t(INT32_MAX - int64_t(depth))) << 32 | uint32_t(_items.size()), renderer});
    }
    auto before = [](const Item& a, const Item& b) { return a.Order < b.Order; };
    if (!std::is_sorted(_items.begin(), _items.end(), before)) std::sort(_items.begin(), _items.end(), before);

    for (const Item& item : _items) {
        _touched = false;
        bool isLit = view.Lit && item.Drawn->IsLit && item.Drawn->Object().IsBelow(*view.Lit);
        _light = isLit ? view.Light : WHITE;
        item.Drawn->Draw(*this);
        if (_touched) item.Drawn->_drawnFrame = frame;
    }
}

bool Painter::Touches(Vec2 min, Vec2 max) const {
    return max.X >= _viewMin.X && min.X <= _viewMax.X && max.Y >= _viewMin.Y && min.Y <= _viewMax.Y;
}

bool Painter::Sees(const Corners& corners) const {
    auto [left, right] = std::minmax({corners[0].X, corners[1].X, corners[2].X, corners[3].X});
    auto [bottom, top] = std::minmax({corners[0].Y, corners[1].Y, corners[2].Y, corners[3].Y});
    return Touches({left, bottom}, {right, top});
}

// Returns the mipmap level, which is half a level sharper than the screen needs. Between two whole levels, the graphics
// card blends both, which takes twice as long. So most levels are rounded, and only a quarter of the way from one level
// to the next is a gradual transition.
uint8_t Painter::SizeOf(const Texture& texture, float uvArea, float area) const {
    float texels = uvArea * float(texture.Width()) * float(texture.Height());
    float pixels = area * PixelsPerUnit() * PixelsPerUnit();
    if (texels <= 2 * pixels) return 0;
    // `halvings` is the mipmap level in 32nds, and `between` is the part of it above the last whole level.
    int halvings = int((std::log2(texels / std::max(pixels, 1e-6f)) - 1) * 16), between = halvings % 32;
    return uint8_t(std::min(halvings - between + std::clamp(4 * between - 16, 0, 32), 255));
}

void Painter::AddTriangles(Triangles& to, const Material& material, const std::shared_ptr<Texture>& texture,
                           size_t firstVertex, std::span<const uint16_t> indices) {
    ShaderKind kind = KindOf(material, texture);
    const auto& font = kind == ShaderKind::Text ? material.FontTexture() : nullptr;
    State state{kind, material.Stencil(), texture ? texture->Handle() : 0, font ? font->Handle() : 0,
                uint32_t(_views.size() - 1)};
    if (to.Batches.empty() || !(to.Batches.back().State == state)) {
        to.Batches.push_back({state, uint32_t(to.Indices.size()), 0});
        if (texture) {
            texture->Touch(_frame);
            _held.push_back(texture);
        }
        if (font) _held.push_back(font);
    }
    for (uint16_t index : indices) to.Indices.push_back(uint32_t(firstVertex) + index);
    to.Batches.back().Count += uint32_t(indices.size());
}

void Painter::AddQuad(const Material& material, const std::shared_ptr<Texture>& texture, const Corners& corners,
                      Vec2 uvMin, Vec2 uvMax, Color tint) {
    if (!Sees(corners)) return;
    _touched = true;
    if (tint.A * material.Tint().A <= 0) return; // faded out

    Vec2 scale = material.TextureScale();
    uvMin = uvMin * scale;
    uvMax = uvMax * scale;
    uint32_t color = Pack(tint * material.Tint() * _light, material.IsAdditive());
    uint8_t size = 0;
    if (texture)
        size = SizeOf(*texture, AreaOf(uvMin, {uvMax.X, uvMin.Y}, uvMax), AreaOf(corners[0], corners[1], corners[2]));
    size_t first = _vertices.size();
    _vertices.push_back({corners[0].X, corners[0].Y, uvMin.X, uvMin.Y, color, 0, size, _level});
    _vertices.push_back({corners[1].X, corners[1].Y, uvMax.X, uvMin.Y, color, 0, size, _level});
    _vertices.push_back({corners[2].X, corners[2].Y, uvMax.X, uvMax.Y, color, 0, size, _level});
    _vertices.push_back({corners[3].X, corners[3].Y, uvMin.X, uvMax.Y, color, 0, size, _level});
    AddTriangles(_clear, material, texture, first, QUAD);
}

void Painter::Add(const Material& material, const std::shared_ptr<Texture>& texture, const WorldMatrix& world,
                  const Mesh& mesh, Color tint) {
    if (mesh.Indices.empty()) return;
    // A mesh is solid if it hides everything behind it: all its colours must be opaque, and no mask may cut it.
    ShaderKind kind = KindOf(material, texture);
    bool isSolid =
        (kind == ShaderKind::Plain || kind == ShaderKind::Opaque) && !material.Stencil().Id && _level < LAST_LEVEL;
    if (isSolid) ++_level;
    size_t first = _vertices.size();
    Color color = tint * material.Tint() * _light;
    Vec2 scale = material.TextureScale();
    Bounds bounds;
    for (const Vertex& vertex : mesh.Vertices) {
        Vec2 at = world.Apply(vertex.Position);
        bounds.Add(at);
        uint32_t packed = Pack(vertex.Color * color, material.IsAdditive());
        isSolid &= packed >> 24 == 255;
        _vertices.push_back({at.X, at.Y, vertex.Uv.X * scale.X, vertex.Uv.Y * scale.Y, packed, vertex.Mode, 0, _level});
    }
    bool touches = Touches(bounds.Min, bounds.Max);
    _touched |= touches;
    if (!touches || color.A <= 0) return _vertices.resize(first);
    if (texture) {
        float uvArea = 0, area = 0; // of the first triangle that isn't empty
        for (size_t i = 0; i < mesh.Indices.size() && uvArea * area <= 0; i += 3) {
            const GpuVertex *a = &_vertices[first + mesh.Indices[i]], *b = &_vertices[first + mesh.Indices[i + 1]],
                            *c = &_vertices[first + mesh.Indices[i + 2]];
            uvArea = AreaOf({a->U, a->V}, {b->U, b->V}, {c->U, c->V});
            area = AreaOf({a->X, a->Y}, {b->X, b->Y}, {c->X, c->Y});
        }
        uint8_t size = SizeOf(*texture, uvArea, area);
        for (size_t i = first; i < _vertices.size(); ++i) _vertices[i].Size = size;
    }
    AddTriangles(isSolid ? _solid : _clear, material, texture, first, mesh.Indices);
    if (isSolid) ++_level;
}

void Painter::AddBackground() {
    static const Material PLAIN("Sprites/Default");
    const View& view = _views.back();
    Mesh whole;
    whole.AddQuad(_viewMin, _viewMax, {}, {}, view.Background);
    _light = WHITE;
    Add(PLAIN, nullptr, {}, whole, WHITE);
}

void Painter::Draw() {
    Shaders& shaders = Shaders::Get();
    // Solid triangles are added in reverse order, so that they are drawn from front to back.
    _clear.Indices.insert(_clear.Indices.end(), _solid.Indices.rbegin(), _solid.Indices.rend());
    size_t end = _clear.Indices.size();
    shaders.Upload(_vertices.data(), _vertices.size() * sizeof(GpuVertex), _clear.Indices.data(),
                   end * sizeof(uint32_t), sizeof(GpuVertex));

    State last{.Kind = ShaderKind::COUNT, .Texture = UINT32_MAX, .Font = UINT32_MAX, .View = UINT32_MAX};
    bool hasMasks = false, clearsMasks = false;
    auto draw = [&](const Batch& batch, size_t first) {
        const State& state = batch.State;
        const View& view = _views[state.View];
        if (state.View != last.View) {
            shaders.Place(view.Pixels);
            clearsMasks = view.ClearsMasks && hasMasks;
        }
        if (state.Kind != last.Kind || state.View != last.View) shaders.Use(state.Kind, view);
        if (state.Texture != last.Texture) shaders.BindTexture(0, state.Texture);
        if (state.Font != last.Font) shaders.BindTexture(1, state.Font);
        if (state.Stencil.Id) {
            if (std::exchange(clearsMasks, false)) shaders.ClearMasks();
            hasMasks = true;
        }
        shaders.UseMask(state.Stencil);
        shaders.DrawTriangles(first, batch.Count);
        last = state;
    };
    shaders.BeginSolid();
    for (size_t i = _solid.Batches.size(); i-- > 0;)
        draw(_solid.Batches[i], end - _solid.Batches[i].First - _solid.Batches[i].Count);
    shaders.EndSolid();
    for (const Batch& batch : _clear.Batches) draw(batch, batch.First);
    shaders.UseMask({});

    for (Triangles* drawn : {&_solid, &_clear}) {
        drawn->Batches.clear();
        drawn->Indices.clear();
    }
    _vertices.clear();
    _views.clear();
    _held.clear();
    _level = 1;
}

}
