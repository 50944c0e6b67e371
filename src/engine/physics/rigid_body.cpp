#include "engine/physics/rigid_body.h"

#include "engine/physics/physics_solver.h"
#include "engine/physics/physics_world.h"

namespace tidewake {

void RigidBody::OnStart() {
    _world = PhysicsWorld::Above(*this);
    if (_world) _world->Solver().Add(*this);
}

void RigidBody::OnDestroy() {
    if (_world) _world->Solver().Remove(*this);
}

// Returns where the last physics step has put the body. If game code has moved or turned the object since then, or if
// the body is kinematic, returns the object's new position or rotation instead.
BodyPose RigidBody::Pose() const {
    PhysicsWorld* world = _world ? _world.Get() : PhysicsWorld::Above(*this);
    if (!world) return {Object().WorldPosition().XY(), Object().WorldRotation()};
    BodyPose pose = world->Solver().PoseOf(Object());
    if (!_solid || Kinematic) return pose;
    if (Object().Position().XY() == _shown.Position) pose.Position = _pose.Position;
    if (Object().Rotation() == _shown.Rotation) pose.Rotation = _pose.Rotation;
    return pose;
}

}
