// The rigid bodies and colliders of one game, moved by Box2D. They use the coordinates of this component's object. So a
// scene can contain several games, each with a physics world of its own.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class PhysicsSolver;
class RigidBody;

class PhysicsWorld : public Component {
public:
    PhysicsWorld();
    ~PhysicsWorld() override;

    Vec2 Gravity{0, -9.81f};

    void IgnoreCollisions(int layerA, int layerB); // lets their objects pass through each other; other layers collide

    // Returns the body whose collider covers this point of the scene, or null.
    RigidBody* BodyAt(Vec2 point) const;

    static PhysicsWorld* Above(const Component& component); // the nearest world at or above the component, or null
    PhysicsSolver& Solver() const { return *_solver; }      // only for bodies, colliders and joints

protected:
    void OnCreate() override;
    void OnUpdate() override; // interpolates the objects' positions between two physics steps

private:
    std::unique_ptr<PhysicsSolver> _solver;
};

}
