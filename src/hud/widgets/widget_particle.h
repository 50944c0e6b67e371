// A particle effect at a place of the layout.
#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

class ParticlePrefab;
struct FXTemplate;

class WidgetParticle : public OrvelWidget {
public:
    static WidgetParticle& Create(const FXTemplate* effect, Vec3 offset); // without an effect it is empty
    void Play();

protected:
    void ApplyVisibility(bool visible) override; // what nobody sees stands still

private:
    ParticlePrefab* _particleFX = nullptr;
};

}
