// Burns in a boat while it is dark, and shines on the hull and the water around it. Who saves power goes without.
#pragma once

#include "engine/component.h"

namespace tidewake {

class Camera;
class SpriteRenderer;

class Lantern : public Component {
public:
    Lantern& Setup(const Camera& camera); // in whose light the boats are seen

protected:
    void OnUpdate() override;

private:
    const Camera* _camera = nullptr;
    SpriteRenderer* _lamp = nullptr;
    SceneObject* _light = nullptr;
    float _phase = 0;
};

}
