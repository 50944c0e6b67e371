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
    void ApplyMask() override;
    void ApplyLayer() override;

protected:
    void ApplyVisibility(bool visible) override;

private:
    ParticlePrefab* _particleFX = nullptr;
    std::vector<std::pair<class Renderer*, std::shared_ptr<class Material>>> _baseMaterials;
    int _maskId = 0;
};

}
