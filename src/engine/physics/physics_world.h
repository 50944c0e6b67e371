// The solid things of one game, moved by Box2D. They live in the space of this component's object, so that several
// games can run side by side.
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

    void KeepApart(int layerA, int layerB); // all other layers meet

    // The body whose collider covers a point of the scene.
    RigidBody* BodyAt(Vec2 point) const;

    static PhysicsWorld* Above(const Component& component); // none outside a game
    PhysicsSolver& Solver() const { return *_solver; }      // for the parts themselves

protected:
    void OnCreate() override;
    void OnUpdate() override; // shows where everything is, also between two steps

private:
    std::unique_ptr<PhysicsSolver> _solver;
};

}
