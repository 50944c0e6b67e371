#include "hud/widgets/widget_particle.h"

#include "fishing/effects/particle_player.h"
#include "ui/orvel_prefab.h"
#include "ui/orvel_settings.h"
#include "ui/orvel_util.h"

namespace tidewake {

WidgetParticle& WidgetParticle::Create(const FXTemplate* effect, Vec3 offset) {
    auto& widget = OrvelUtil::Create<WidgetParticle>(OrvelSettings::DefaultStyle());
    if (!effect) return widget;
    widget._particleFX = &ParticlePrefab::Create(*effect, widget.Object());
    widget.AttachVisual(OrvelPrefabRenderer::Create(widget._particleFX->Object()));
    widget._particleFX->Object().SetPosition(offset);
    return widget;
}

void WidgetParticle::Play() {
    if (_particleFX) _particleFX->Play();
}

void WidgetParticle::ApplyVisibility(bool visible) {
    OrvelWidget::ApplyVisibility(visible);
    if (_particleFX) _particleFX->Object().SetActive(visible);
}

}
