// For trying out physics: the mouse picks up any body and drags it about, while it goes on meeting the others.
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
    FixedJoint* _pivot = nullptr; // the hand that holds it
    bool _following = false;
};

}
