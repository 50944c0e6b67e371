#include "ui/orvel_renderer.h"

#include "engine/log.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "ui/orvel_material_cache.h"
#include "ui/orvel_settings.h"
#include "ui/polygon.h"

namespace tidewake {

void OrvelRenderer::SetMaskId(OrvelMaterialCache& materialCache, int maskId) {
    if (maskId == _maskId) return;
    Renderer* renderer = GetRenderer();
    if (!renderer) return;
    if (!_baseMaterial) _baseMaterial = renderer->SharedMaterial();
    if (maskId && _baseMaterial) {
        auto variant = materialCache.GetMaskedVariant(_baseMaterial, maskId);
        variant->SetMainTexture(_baseMaterial->MainTexture());
        renderer->SetSharedMaterial(variant);
    } else {
        renderer->SetSharedMaterial(_baseMaterial);
    }
    _maskId = maskId;
}

void OrvelRenderer::SetVisible(bool visible) {
    if (Renderer* renderer = GetRenderer()) renderer->SetVisible(visible);
}

bool OrvelRenderer::IsVisible() const { return GetRenderer() && GetRenderer()->IsVisible(); }

void OrvelRenderer::SetRect(Rect rect) {
    if (rect == _rect) return;
    _rect = rect;
    Render();
}

void OrvelRenderer::SetSize(float w, float h) {
    if (w == _width && h == _height) return;
    _width = w;
    _height = h;
    Render();
}

const Picture* OrvelRenderer::GetSprite(std::string_view path) { return Resources::FindPicture(path); }

OrvelRenderer& OrvelQuadRendererDescriptor::CreateRendererInstance(OrvelMaterialCache& materialCache) const {
    MaterialRef material = materialCache.Get(MaterialPath);
    if (material && (TilingX > 0 || TilingY > 0)) material->SetTextureScale({TilingX, TilingY});
    auto& renderer = MaterialPath.empty() ? OrvelQuadRenderer::Create() : OrvelQuadRenderer::Create(material);
    renderer.SetColor(Color);
    return renderer;
}

OrvelQuadRenderer& OrvelQuadRenderer::Create() { return Create(Quad::Create()); }

OrvelQuadRenderer& OrvelQuadRenderer::Create(Quad& quad) {
    auto& renderer = NewChild<OrvelQuadRenderer>(Scene::Current().Root());
    renderer.Object().SetLayer(int(OrvelSettings::UILayer::GUI));
    quad.Object().SetParent(renderer.Object());
    quad.Object().SetPosition({});
    quad.Object().SetLayer(renderer.Object().Layer());
    renderer._quad = &quad;
    return renderer;
}

OrvelQuadRenderer& OrvelQuadRenderer::Create(class Color color) {
    auto& renderer = Create();
    renderer.SetColor(color);
    return renderer;
}

OrvelQuadRenderer& OrvelQuadRenderer::Create(MaterialRef material) {
    auto& renderer = Create();
    renderer._quad->UpdateMaterial(std::move(material));
    return renderer;
}

Renderer* OrvelQuadRenderer::GetRenderer() const { return _quad; }

void OrvelQuadRenderer::SetColor(class Color color) {
    if (color == _color) return;
    _color = color;
    _quad->SetColor(color);
}

void OrvelQuadRenderer::Render() {
    _quad->Object().SetScale({DrawnWidth(), DrawnHeight(), 1});
    _quad->Object().SetPosition({_rect.X, _rect.Y, 0});
}

OrvelRenderer& OrvelSpriteRendererDescriptor::CreateRendererInstance(OrvelMaterialCache&) const {
    auto& renderer = OrvelSpriteRenderer::Create(SpritePath);
    renderer.SetColor(Color);
    return renderer.SetStretch(_stretch);
}

OrvelSpriteRenderer& OrvelSpriteRenderer::Create(std::string_view spritePath) {
    const Picture* sprite = GetSprite(spritePath);
    if (!sprite) LogWarning("No sprite renderer on: " + std::string(spritePath));
    return Create(sprite);
}

OrvelSpriteRenderer& OrvelSpriteRenderer::Create(const Picture* sprite) {
    if (!sprite) return CreateMissingSprite();
    return NewChild<OrvelSpriteRenderer>(Scene::Current().Root()).Setup(nullptr, sprite);
}

OrvelSpriteRenderer& OrvelSpriteRenderer::CreateMissingSprite() {
    auto& renderer = NewChild<OrvelSpriteRenderer>(Scene::Current().Root());
    renderer.Object().SetName("OrvelSpriteRenderer: Error");
    return renderer.Setup(nullptr, GetSprite("Icons/redX"));
}

OrvelSpriteRenderer& OrvelSpriteRenderer::Setup(SpriteRenderer* spriteRenderer, const Picture* sprite) {
    Object().SetLayer(int(OrvelSettings::UILayer::GUI));
    _spriteRenderer = spriteRenderer ? spriteRenderer : &Object().Add<SpriteRenderer>().Setup(sprite);
    if (sprite) _spriteRenderer->SetSprite(sprite);
    if (!_spriteRenderer->Sprite()) {
        LogWarning("Sprite is null");
        return *this;
    }
    Vec2 size = _spriteRenderer->Sprite()->Size();
    SetSize(size.X, size.Y);
    return *this;
}

void OrvelSpriteRenderer::SetColor(class Color color) {
    if (!_spriteRenderer || color == _color) return;
    _color = color;
    _spriteRenderer->SetTint(color);
}

void OrvelSpriteRenderer::SetSprite(const Picture* sprite) {
    if (_spriteRenderer) _spriteRenderer->SetSprite(sprite);
}

OrvelSpriteRenderer& OrvelSpriteRenderer::SetStretch(OrvelStretch stretch) {
    if (stretch != _stretch) {
        _stretch = stretch;
        Render();
    }
    return *this;
}

// Calculates with the picture's own size, not its size on the screen. Otherwise, the result would be wrong while the
// widget is scaled up from 0, or if it is flipped.
void OrvelSpriteRenderer::Render() {
    if (!_spriteRenderer || !_spriteRenderer->Sprite()) return;
    Vec2 natural = _spriteRenderer->Sprite()->Size();
    bool stretches = _stretch != OrvelStretch::None;
    float w = stretches ? _rect.Width : DrawnWidth(), h = stretches ? _rect.Height : DrawnHeight();
    if (natural.X <= 0 || natural.Y <= 0 || w <= 0 || h <= 0) return;
    Vec2 scale{w / natural.X, h / natural.Y};
    if (_stretch == OrvelStretch::Height) scale.X = 1;
    if (_stretch == OrvelStretch::Width) scale.Y = 1;
    if (_stretch == OrvelStretch::FullRatio) scale.X = scale.Y = std::min(scale.X, scale.Y);
    Object().SetScale({FlipX ? -scale.X : scale.X, FlipY ? -scale.Y : scale.Y, 1});
    Object().SetPosition({_rect.X, _rect.Y, 0});
}

}
