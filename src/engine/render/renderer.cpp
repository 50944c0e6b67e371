#include "engine/render/renderer.h"

#include "engine/render/line_renderer.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/painter.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene.h"

namespace tidewake {

Renderer::Renderer() { _draws = true; }

Bounds Renderer::WorldBounds() const { return BoundsIn(Object().World()); }

Bounds Renderer::BoundsIn(const WorldMatrix& matrix) const {
    Bounds local = LocalBounds(), bounds;
    if (local.IsEmpty()) return bounds;
    for (Vec2 corner : {local.Min, {local.Max.X, local.Min.Y}, local.Max, {local.Min.X, local.Max.Y}})
        bounds.Add(matrix.Apply(corner));
    return bounds;
}

bool Renderer::WasDrawn() const { return _drawnFrame && _drawnFrame + 1 >= Scene().Time().Frame; }

static void AddBoundsIn(const SceneObject& object, const WorldMatrix& matrix, Bounds& bounds) {
    for (auto& component : object.Components())
        if (auto* renderer = dynamic_cast<const Renderer*>(component.get())) bounds.Add(renderer->BoundsIn(matrix));
    for (auto& child : object.Children())
        if (!child->IsDestroyed()) AddBoundsIn(*child, matrix.Of(child->LocalTransform()), bounds);
}

Bounds BoundsWithin(const SceneObject& object) {
    Bounds bounds;
    AddBoundsIn(object, {}, bounds);
    return bounds;
}

Bounds BoundsBelow(const SceneObject& object) {
    Bounds bounds;
    object.ForEachBelow<Renderer>([&](const Renderer& renderer) { bounds.Add(renderer.WorldBounds()); });
    if (bounds.IsEmpty()) bounds.Add(object.WorldPosition().XY());
    return bounds;
}

void SetAlphaBelow(const SceneObject& object, float alpha) {
    object.ForEachBelow<Renderer>([&](Renderer& renderer) { renderer.SetAlpha(alpha); });
}

void SetTintBelow(const SceneObject& object, Color tint) {
    object.ForEachBelow<SpriteRenderer>([&](SpriteRenderer& sprite) { sprite.SetTint(tint); });
}

SpriteRenderer& SpriteRenderer::Setup(const Picture* picture, Color color) {
    if (!SharedMaterial()) {
        static const auto PLAIN = std::make_shared<Material>("Sprites/Default"); // shared by all sprites
        SetSharedMaterial(PLAIN);
    }
    SetSprite(picture);
    _color = color;
    return *this;
}

void SpriteRenderer::SetSprite(const Picture* picture) { _picture = picture; }

Bounds SpriteRenderer::LocalBounds() const {
    Bounds bounds;
    if (_picture) {
        bounds.Add(_picture->Corner());
        bounds.Add(_picture->Corner() + _picture->Size());
    }
    return bounds;
}

void SpriteRenderer::Draw(Painter& painter) const {
    if (!_picture) return;
    const WorldMatrix& world = Object().World();
    Vec2 min = _picture->Corner(), max = min + _picture->Size();
    Painter::Corners corners{world.Apply(min), world.Apply(Vec2{max.X, min.Y}), world.Apply(max),
                             world.Apply(Vec2{min.X, max.Y})};
    if (!painter.Sees(corners)) return; // don't load textures that are out of view
    Color color = (_color * _picture->Tint).WithAlpha(_color.A * Alpha());
    if (_bend != 0) return DrawBent(painter, color);
    if (_picture->IsRamp)
        painter.Add(*SharedMaterial(), nullptr, world, _picture->Shape, color);
    else if (_picture->Shape.Indices.empty())
        painter.AddQuad(*SharedMaterial(), _picture->Texture(), corners, _picture->UvMin(), _picture->UvMax(), color);
    else
        painter.Add(*SharedMaterial(), _picture->Texture(), world, _picture->Shape, color);
    // The core is drawn without a texture, and before everything that isn't solid, see Painter. So the graphics card
    // can skip the part of the textured shape that lies behind the core, which saves time.
    if (color.A * SharedMaterial()->Tint().A >= 1 && !SharedMaterial()->IsAdditive())
        painter.Add(*SharedMaterial(), nullptr, world, _picture->Core, color);
}

void SpriteRenderer::DrawBent(Painter& painter, Color color) const {
    constexpr int STRIPS = 12;
    const WorldMatrix& world = Object().World();
    Vec2 min = _picture->Corner(), size = _picture->Size(), uvMin = _picture->UvMin(), uvMax = _picture->UvMax();
    for (int i = 0; i < STRIPS; ++i) {
        float from = float(i) / STRIPS, to = float(i + 1) / STRIPS;
        auto at = [&](float x, float y) { return world.Apply(_picture->Bent(min + size * Vec2{x, y}, _bend)); };
        painter.AddQuad(*SharedMaterial(), _picture->Texture(), {at(from, 0), at(to, 0), at(to, 1), at(from, 1)},
                        {Lerp(uvMin.X, uvMax.X, from), uvMin.Y}, {Lerp(uvMin.X, uvMax.X, to), uvMax.Y}, color);
    }
}

void MeshRenderer::Draw(Painter& painter) const {
    Color color = WHITE.WithAlpha(Alpha());
    painter.Add(*SharedMaterial(), nullptr, Object().World(), Plain, color);
    painter.Add(*SharedMaterial(), SharedMaterial()->MainTexture(), Object().World(), Shape, color);
}

Bounds LineRenderer::LocalBounds() const {
    Bounds bounds;
    for (Vec2 point : Points) bounds.Add(Object().ToLocal(point).XY());
    return bounds;
}

// Draws three strips side by side: the line, and a rim on each side that fades out over one pixel.
void LineRenderer::Draw(Painter& painter) const {
    if (Points.size() < 2) return;
    float pixel = 1 / painter.PixelsPerUnit(), half = std::min(PixelWidth * pixel, MostWidth) / 2;
    _strip.Clear();
    float along = 0;
    for (size_t i = 0; i < Points.size(); ++i) {
        Vec2 before = i ? (Points[i] - Points[i - 1]).Normalized() : Vec2{};
        Vec2 after = i + 1 < Points.size() ? (Points[i + 1] - Points[i]).Normalized() : Vec2{};
        Vec2 direction = (before + after).Normalized(), side{-direction.Y, direction.X};
        if (i) along += (Points[i] - Points[i - 1]).Length() / std::max(TextureLength, 0.001f);
        _strip.Vertices.push_back({Points[i] - side * (half + pixel / 2), {along, 0}, Tint.WithAlpha(0)});
        _strip.Vertices.push_back({Points[i] - side * (half - pixel / 2), {along, 0}, Tint});
        _strip.Vertices.push_back({Points[i] + side * (half - pixel / 2), {along, 1}, Tint});
        _strip.Vertices.push_back({Points[i] + side * (half + pixel / 2), {along, 1}, Tint.WithAlpha(0)});
        if (!i) continue;
        size_t last = _strip.Vertices.size() - 8;
        for (size_t row : {0, 1, 2})
            for (size_t corner : {0, 4, 1, 1, 4, 5}) _strip.Indices.push_back(uint16_t(last + row + corner));
    }
    painter.Add(*SharedMaterial(), SharedMaterial()->MainTexture(), {}, _strip, WHITE.WithAlpha(Alpha()));
}

}
