#include "engine/physics/rigidbody_picker.h"

#include "engine/device/device_input.h"
#include "engine/physics/physics_world.h"
#include "engine/render/camera.h"

namespace tidewake {

Rigidbody2DPicker& Rigidbody2DPicker::Setup(Camera& camera) {
    _gameCamera = &camera;
    SceneObject& pivot = Object().NewChild("InputPivot");
    pivot.Add<RigidBody>().Kinematic = true;
    _pivot = &pivot.Add<FixedJoint>();
    return *this;
}

Vec2 Rigidbody2DPicker::MouseInWorld() const { return _gameCamera->ScreenToWorld(DeviceInput::MousePosition()).XY(); }

void Rigidbody2DPicker::OnUpdate() {
    if (!_gameCamera || _following || !DeviceInput::MouseWentDown(0)) return;
    PhysicsWorld* world = PhysicsWorld::Above(*this);
    RigidBody* body = world ? world->BodyAt(MouseInWorld()) : nullptr;
    if (!body) return;
    _pivot->Object().SetWorldPosition(MouseInWorld());
    _pivot->Connect(body);
    Start(FollowCR());
}

Task Rigidbody2DPicker::FollowCR() {
    _following = true;
    for (; DeviceInput::MouseIsHeld(0); co_await NextFrame()) _pivot->Object().SetWorldPosition(MouseInWorld());
    _pivot->Connect(nullptr);
    _following = false;
}

}
