// For trying out physics: the mouse can pick up a body and drag it, while it still collides with others.
#pragma once

#include "engine/physics/joint.h"

namespace tidewake {

class Camera;

class Rigidbody2DPicker : public Component {
public:
    Rigidbody2DPicker& Setup(Camera& camera);

protected:
    void OnUpdate() override;

private:
    Task FollowCR();
    Vec2 MouseInWorld() const;

    Camera* _gameCamera = nullptr;
    FixedJoint* _pivot = nullptr; // connects the dragged body with an object that follows the mouse
    bool _following = false;
};

}
