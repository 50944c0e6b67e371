#include "engine/physics/joint.h"

#include "engine/physics/physics_solver.h"
#include "engine/physics/physics_world.h"

namespace tidewake {

void Joint::OnCreate() {
    _body = Object().Get<RigidBody>();
    if (!_body) _body = Object().Add<RigidBody>();
}

void Joint::OnStart() {
    _world = PhysicsWorld::Above(*this);
    if (_world) _world->Solver().Add(*this);
}

void Joint::OnDestroy() {
    if (_world) _world->Solver().Remove(*this);
}

}
