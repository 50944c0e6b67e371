#include "ui/orvel_prefab.h"

#include "engine/resources.h"
#include "ui/orvel_material_cache.h"
#include "ui/orvel_settings.h"
#include "ui/orvel_util.h"

namespace tidewake {

OrvelPrefabRenderer& OrvelPrefabRenderer::Create(SceneObject& instance) { return instance.Add<OrvelPrefabRenderer>(); }

void OrvelPrefabRenderer::SetColor(class Color color) {
    _color = color;
    Object().ForEachBelow<SpriteRenderer>([&](SpriteRenderer& renderer) { renderer.SetTint(color); }, false);
}

void OrvelPrefabRenderer::SetMaskId(OrvelMaterialCache& materialCache, int maskId) {
    if (maskId == std::exchange(_maskId, maskId)) return;
    if (_baseMaterials.empty())
        Object().ForEachBelow<Renderer>(
            [&](Renderer& renderer) { _baseMaterials.emplace_back(renderer, renderer.SharedMaterial()); });
    for (auto& [renderer, material] : _baseMaterials)
        if (renderer.Live())
            renderer->SetSharedMaterial(maskId ? materialCache.GetMaskedVariant(material, maskId) : material);
}

void OrvelPrefabRenderer::SetVisible(bool visible) {
    Object().ForEachBelow<Renderer>([&](Renderer& renderer) { renderer.SetVisible(visible); });
}

void OrvelPrefabRenderer::Render() {
    Vec2 size = BoundsWithin(Object()).Size();
    if (size.X <= 0 || size.Y <= 0 || DrawnWidth() <= 0 || DrawnHeight() <= 0) return;
    float scale = std::min(DrawnWidth() / size.X, DrawnHeight() / size.Y);
    Object().SetScale({scale, scale, 1});
}

OrvelPrefab& OrvelPrefab::Create(std::string_view prefabPath) {
    const Picture* picture = Resources::FindPicture(prefabPath);
    if (!picture) return OrvelUtil::Create<OrvelPrefab>(OrvelSettings::DefaultStyle());
    return Create(NewChild<SpriteRenderer>(tidewake::Scene::Current().Root()).Setup(picture).Object());
}

OrvelPrefab& OrvelPrefab::Create(SceneObject& instance) {
    auto& widget = OrvelUtil::Create<OrvelPrefab>(OrvelSettings::DefaultStyle());
    widget._picture = OrvelPrefabRenderer::Create(instance);
    widget.AttachVisual(*widget._picture);
    return widget;
}

void OrvelPrefab::SetColor(Color color) {
    if (_picture.Live()) _picture->SetColor(color);
}

void OrvelPrefab::LayoutChildsImpl() {
    OrvelWidget::LayoutChildsImpl();
    if (_picture.Live()) _picture->SetRect({0, 0, ChildsZone().Width, ChildsZone().Height});
}

}
