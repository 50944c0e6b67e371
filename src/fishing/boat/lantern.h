// A boat's lantern: lights the hull and the water around it in the dark. Off in power-saving mode.
#pragma once

#include "engine/component.h"

namespace tidewake {

class Camera;
class SpriteRenderer;

class Lantern : public Component {
public:
    // The camera's light tells how dark it is. The fisher must be in the same boat.
    Lantern& Setup(const Camera& camera, const SceneObject& fisher);

protected:
    void OnUpdate() override;

private:
    const Camera* _camera = nullptr;
    SpriteRenderer* _lamp = nullptr;
    SceneObject* _light = nullptr;
    float _phase = 0;
};

}
