// The pictures of widgets. Each renderer is a component on an object of its own below the widget. Styles contain
// descriptors, which create the renderers.
#pragma once

#include "engine/render/renderer.h"
#include "engine/render/sprite_renderer.h"

namespace tidewake {

class OrvelMaterialCache;

class OrvelRenderer : public Component {
public:
    virtual Renderer* GetRenderer() const = 0; // null if the set-up failed
    virtual void SetColor(class Color color) = 0;
    class Color Color() const { return _color; }

    // Draws only inside the mask with this id; 0 draws everywhere.
    virtual void SetMaskId(OrvelMaterialCache& materialCache, int maskId);
    virtual void SetVisible(bool visible);
    bool IsVisible() const;

    // Sets the area to fill, in the parent's space. X and Y are the centre of the area.
    void SetRect(Rect rect);
    void SetSize(float w, float h); // overrides the size of the area, unless negative
    virtual void Render() = 0;

    // Returns the picture at this path, or null. A final "Prefab" in the path is ignored.
    static const Picture* GetSprite(std::string_view path);

protected:
    float DrawnWidth() const { return _width >= 0 ? _width : _rect.Width; }
    float DrawnHeight() const { return _height >= 0 ? _height : _rect.Height; }

    MaterialRef _baseMaterial; // the material without a mask; null until a mask is set
    class Color _color;
    Rect _rect;
    float _width = -1, _height = -1;
    int _maskId = 0;
};

class OrvelRendererDescriptor {
public:
    explicit OrvelRendererDescriptor(class Color color = WHITE) : Color(color) {}
    virtual ~OrvelRendererDescriptor() = default;

    // Descriptors with equal ids can use the same renderer, which then only changes its colour.
    virtual std::string GetId() const = 0;
    virtual OrvelRenderer& CreateRendererInstance(OrvelMaterialCache& materialCache) const = 0;

    class Color Color;
};

// A coloured or textured rectangle
class OrvelQuadRendererDescriptor : public OrvelRendererDescriptor {
public:
    explicit OrvelQuadRendererDescriptor(class Color color = WHITE, std::string materialPath = "", float tilingX = 0,
                                         float tilingY = 0)
        : OrvelRendererDescriptor(color)
        , MaterialPath(std::move(materialPath))
        , TilingX(tilingX)
        , TilingY(tilingY) {}
    std::string GetId() const override { return "Quad"; }
    OrvelRenderer& CreateRendererInstance(OrvelMaterialCache& materialCache) const override;

    std::string MaterialPath;
    float TilingX, TilingY;
};

class Quad;

class OrvelQuadRenderer : public OrvelRenderer {
public:
    static OrvelQuadRenderer& Create();
    static OrvelQuadRenderer& Create(Quad& quad);
    static OrvelQuadRenderer& Create(class Color color);
    static OrvelQuadRenderer& Create(MaterialRef material);

    Renderer* GetRenderer() const override;
    void SetColor(class Color color) override;
    void Render() override;

private:
    Quad* _quad = nullptr; // a child object
};

// How a picture fills its area
enum class OrvelStretch : uint8_t { None, Height, Width, Full, FullRatio };

class OrvelSpriteRendererDescriptor : public OrvelRendererDescriptor {
public:
    explicit OrvelSpriteRendererDescriptor(std::string spritePath, class Color color = WHITE,
                                           OrvelStretch stretch = OrvelStretch::None)
        : OrvelRendererDescriptor(color)
        , SpritePath(std::move(spritePath))
        , _stretch(stretch) {}
    std::string GetId() const override { return SpritePath; }
    OrvelRenderer& CreateRendererInstance(OrvelMaterialCache& materialCache) const override;

    std::string SpritePath;

private:
    OrvelStretch _stretch;
};

class OrvelSpriteRenderer : public OrvelRenderer {
public:
    static OrvelSpriteRenderer& Create(std::string_view spritePath); // shows a red cross if there is no such picture
    static OrvelSpriteRenderer& Create(const Picture* sprite);
    static OrvelSpriteRenderer& CreateMissingSprite();
    OrvelSpriteRenderer& Setup(SpriteRenderer* spriteRenderer, const Picture* sprite);

    Renderer* GetRenderer() const override { return _spriteRenderer; }
    void SetColor(class Color color) override;
    void SetSprite(const Picture* sprite);
    OrvelSpriteRenderer& SetStretch(OrvelStretch stretch);
    void Render() override;

    bool FlipX = false, FlipY = false;

private:
    SpriteRenderer* _spriteRenderer = nullptr;
    OrvelStretch _stretch = OrvelStretch::FullRatio;
};

}
