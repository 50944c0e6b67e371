// Lets physics move its object. The body's colliders are on the object or below it, its joints on the object itself.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

class b2Body;

namespace tidewake {

class PhysicsSolver;
class PhysicsWorld;

// Where a body is, in the coordinates of its physics world.
struct BodyPose {
    Vec2 Position;
    float Rotation = 0; // degrees
};

// The physics world reads the public members before each step. After the step, it writes the two velocities and moves
// the object. If game code moves the object, the body moves, too. If game code moves only the object's parent, the body
// stays where it is in the physics world, unless it is kinematic.
class RigidBody : public Component {
public:
    // A kinematic body ignores forces and collisions, and moves only when game code moves its object. It pushes other
    // bodies out of its way, but doesn't give them any speed.
    bool Kinematic = false;
    bool Simulated = true; // if false, physics ignores the body with its colliders and joints
    bool FreezeRotation = false;
    bool Continuous = false; // never passes through another moving body, even at high speed
    float Mass = 1;
    float Inertia = 0; // 0: calculated from the colliders
    Vec2 CenterOfMass; // in the body's space
    float GravityScale = 1;
    float Drag = 0; // after a step of t seconds, the speed is v / (1 + t · Drag)
    float AngularDrag = 0.05f;

    Vec2 Velocity;
    float AngularVelocity = 0; // degrees per second

    void AddForce(Vec2 force) { _force += force; } // acts during the next step
    BodyPose Pose() const;                         // the exact pose; the object's own position is interpolated

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    friend PhysicsSolver;

    Weak<PhysicsWorld> _world;
    b2Body* _solid = nullptr;
    Vec2 _force;
    BodyPose _pose, _before; // after the last step and the one before it
    BodyPose _shown;         // where physics has last put the object, relative to its parent
};

}
