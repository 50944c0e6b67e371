// Pictures and scene templates in the widget tree.
#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

// Shows one renderer: what it draws is centred in the zone, then aligned.
class OrvelIcon : public OrvelWidget {
public:
    static OrvelIcon& Create(OrvelRenderer& renderer);
    static OrvelIcon& Create(StyleRef style, OrvelRenderer& renderer);
    static OrvelIcon& Create(std::string_view spritePath); // fitted into the zone

    OrvelIcon& SetOffset(Vec3 offset);
    Vec3 GetOffset() const { return _offset; }
    OrvelIcon& SetRotation(float degrees);
    void SetColor(Color color);
    OrvelRenderer* GetRenderer() const { return _renderer.Live(); }
    SceneObject& Pivot() const { return *_pivot; }
    Bounds GetBounds() const override;
    void ApplyMask() override;
    void ApplyLayer() override;

protected:
    void ApplyStyleImpl() override;
    void LayoutImpl(Rect zone) override;
    void Align() override;
    void ApplyVisibility(bool visible) override;

private:
    Weak<OrvelRenderer> _renderer;
    SceneObject* _pivot = nullptr;
    Vec3 _offset;
};

// Wraps an instance of a scene template, as large as fits.
class OrvelPrefab : public OrvelWidget {
public:
    static OrvelPrefab& Create(std::string_view prefabPath); // empty when there is no such template or picture
    static OrvelPrefab& Create(SceneObject& instance);
    OrvelPrefab& Setup(SceneObject& instance);

    void OffsetPrefab(Vec3 offset);
    void SetScaleMultiplier(float multiplier);
    void SetColor(Color color);
    SceneObject* Instance() const { return _prefab; }
    void ApplyMask() override;
    void ApplyLayer() override;

protected:
    void LayoutChildsImpl() override;
    void ApplyVisibility(bool visible) override;

private:
    void Scale();

    SceneObject* _prefab = nullptr;
    Vec3 _offset;
    float _fit = 1, _scaleMultiplier = 1;
    std::vector<std::pair<Weak<Renderer>, MaterialRef>> _defaultMaterials;
};

}
