#include "hud/widgets/widget_particle.h"

#include "engine/motion/particle_system.h"
#include "fishing/effects/particle_player.h"
#include "fishing/effects/special_fx_bank.h"
#include "ui/orvel_canvas.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_material_cache.h"

namespace tidewake {

WidgetParticle& WidgetParticle::Create(const FXTemplate* effect, Vec3 offset) {
    auto& widget = OrvelUtil::Create<WidgetParticle>(OrvelSettings::DefaultStyle());
    if (!effect) return widget;
    widget._particleFX = &ParticlePrefab::Create(*effect, widget.Object());
    widget._particleFX->Object().SetPosition(offset);
    return widget;
}

void WidgetParticle::Play() {
    if (_particleFX) _particleFX->Play();
}

void WidgetParticle::ApplyLayer() {
    OrvelWidget::ApplyLayer();
    if (_particleFX) _particleFX->Object().SetLayerBelow(Object().Layer());
}

void WidgetParticle::ApplyVisibility(bool visible) {
    OrvelWidget::ApplyVisibility(visible);
    if (_particleFX) _particleFX->Object().SetActive(visible);
}

void WidgetParticle::ApplyMask() {
    OrvelWidget::ApplyMask();
    int id = GetMaskId();
    if (!_particleFX || !Canvas() || std::exchange(_maskId, id) == id) return;
    if (_baseMaterials.empty())
        _particleFX->Object().ForEachBelow<Renderer>(
            [&](Renderer& renderer) { _baseMaterials.emplace_back(&renderer, renderer.SharedMaterial()); });
    for (auto& [renderer, material] : _baseMaterials)
        if (material)
            renderer->SetSharedMaterial(id ? Canvas()->MaterialCache().GetMaskedVariant(material, id) : material);
}

}
