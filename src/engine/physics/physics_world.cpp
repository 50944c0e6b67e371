#include "engine/physics/physics_world.h"

#include "engine/physics/physics_solver.h"
#include "engine/scene.h"

namespace tidewake {

PhysicsWorld::PhysicsWorld() = default;
PhysicsWorld::~PhysicsWorld() = default;

void PhysicsWorld::OnCreate() {
    _solver.reset(new PhysicsSolver(Object()));
    Scene().PhysicsEvent.Join(*this, [this](float seconds) {
        _solver->Step(seconds, Gravity);
        if (Scene().Time().FixedStepsLeft) _solver->Show(1); // the next fixed updates read the objects' positions
    });
}

void PhysicsWorld::OnUpdate() { _solver->Show(Scene().Time().FixedShare); }

void PhysicsWorld::IgnoreCollisions(int layerA, int layerB) { _solver->IgnoreCollisions(layerA, layerB); }

RigidBody* PhysicsWorld::BodyAt(Vec2 point) const { return _solver->BodyAt(point); }

PhysicsWorld* PhysicsWorld::Above(const Component& component) {
    for (SceneObject* object = &component.Object(); object; object = object->Parent())
        if (auto* world = object->Get<PhysicsWorld>()) return world;
    return nullptr;
}

}
