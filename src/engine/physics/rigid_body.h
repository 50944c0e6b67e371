// Makes its object move like a thing with weight. Its colliders and joints sit on the object or below it.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

class b2Body;

namespace tidewake {

class PhysicsSolver;
class PhysicsWorld;

// Where a body is, in the space of its physics world.
struct BodyPose {
    Vec2 Position;
    float Rotation = 0; // degrees
};

// The physics world reads these values before each step and writes the velocities and the object's placement after it.
// Placing the object by hand moves the body there; a parent that moves does not drag it along.
class RigidBody : public Component {
public:
    bool Kinematic = false; // is wherever its object is: it holds others, and lends them no speed
    bool Simulated = true;  // otherwise it and all that hangs on it is out of the world
    bool FreezeRotation = false;
    bool Continuous = false; // never passes through another moving body, however fast
    float Mass = 1;
    float Inertia = 0; // 0: as its colliders have it
    Vec2 CenterOfMass; // local
    float GravityScale = 1;
    float Drag = 0; // a step of t seconds leaves v / (1 + t · Drag)
    float AngularDrag = 0.05f;

    Vec2 Velocity;
    float AngularVelocity = 0; // degrees a second

    void AddForce(Vec2 force) { _force += force; } // for the next step
    BodyPose Pose() const;                         // not smoothed, unlike the object's

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    friend PhysicsSolver;

    Weak<PhysicsWorld> _world;
    b2Body* _solid = nullptr;
    Vec2 _force;
    BodyPose _pose, _before; // after the last step and the one before it
    BodyPose _shown;         // what the object was given, relative to its parent
};

}
