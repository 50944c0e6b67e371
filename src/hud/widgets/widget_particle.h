// A particle effect as a widget, so that a layout can place it.
#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

class ParticlePrefab;
struct FXTemplate;

class WidgetParticle : public OrvelWidget {
public:
    static WidgetParticle& Create(const FXTemplate* effect, Vec3 offset); // a null effect makes an empty widget
    void Play();

protected:
    void ApplyVisibility(bool visible) override; // pauses the effect while it is hidden

private:
    ParticlePrefab* _particleFX = nullptr;
};

}
