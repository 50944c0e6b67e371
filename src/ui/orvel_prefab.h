#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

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
