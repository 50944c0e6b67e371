#include "ui/orvel_prefab.h"

#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "ui/orvel_canvas.h"
#include "ui/orvel_settings.h"
#include "ui/orvel_util.h"

namespace tidewake {

OrvelPrefab& OrvelPrefab::Create(std::string_view prefabPath) {
    SceneObject& root = tidewake::Scene::Current().Root();
    SceneObject* instance = Resources::Instantiate(prefabPath, root);
    if (const Picture* picture = instance ? nullptr : Resources::FindPicture(prefabPath))
        instance = &NewChild<SpriteRenderer>(root).Setup(picture).Object();
    return instance ? Create(*instance) : OrvelUtil::Create<OrvelPrefab>(OrvelSettings::DefaultStyle());
}

OrvelPrefab& OrvelPrefab::Create(SceneObject& instance) {
    return OrvelUtil::Create<OrvelPrefab>(OrvelSettings::DefaultStyle()).Setup(instance);
}

OrvelPrefab& OrvelPrefab::Setup(SceneObject& instance) {
    _prefab = &instance;
    instance.SetParent(Object());
    instance.ForEachBelow<Renderer>([&](Renderer& renderer) {
        _defaultMaterials.emplace_back(renderer, renderer.SharedMaterial());
        renderer.SetVisible(false); // until it fits
    });
    return *this;
}

void OrvelPrefab::Scale() {
    float scale = _fit * _scaleMultiplier;
    _prefab->SetScale({scale, scale, _scaleMultiplier});
    _prefab->SetPosition(_offset);
}

void OrvelPrefab::LayoutChildsImpl() {
    OrvelWidget::LayoutChildsImpl();
    if (!_prefab) return;
    Vec2 size = BoundsWithin(*_prefab).Size(), zone{ChildsZone().Width, ChildsZone().Height};
    if (size.X > 0 && size.Y > 0 && zone.X > 0 && zone.Y > 0) _fit = std::min(zone.X / size.X, zone.Y / size.Y);
    Scale();
}

void OrvelPrefab::OffsetPrefab(Vec3 offset) {
    _offset = offset;
    if (_prefab) Scale();
}

void OrvelPrefab::SetScaleMultiplier(float multiplier) {
    _scaleMultiplier = multiplier;
    if (_prefab) Scale();
}

void OrvelPrefab::SetColor(Color color) {
    if (_prefab)
        _prefab->ForEachBelow<SpriteRenderer>([&](SpriteRenderer& renderer) { renderer.SetTint(color); }, false);
}

void OrvelPrefab::ApplyVisibility(bool visible) {
    if (_prefab) _prefab->ForEachBelow<Renderer>([&](Renderer& renderer) { renderer.SetVisible(visible); });
    OrvelWidget::ApplyVisibility(visible);
}

void OrvelPrefab::ApplyLayer() {
    OrvelWidget::ApplyLayer();
    if (_prefab) _prefab->SetLayerBelow(Object().Layer());
}

void OrvelPrefab::ApplyMask() {
    int id = GetMaskId();
    for (auto& [renderer, material] : _defaultMaterials)
        if (renderer.Live() && Canvas())
            renderer->SetSharedMaterial(id ? Canvas()->MaterialCache().GetMaskedVariant(material, id) : material);
    OrvelWidget::ApplyMask();
}

}
