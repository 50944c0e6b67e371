// Ties the rigid body of this component's object to another body. If the other body is destroyed, the joint does
// nothing until Connect is called again. Tied bodies don't collide with each other. The exception is a rope, which is a
// DistanceJoint with MaxOnly: the two bodies collide while the ends of the rope are closer than half its length.
#pragma once

#include "engine/physics/rigid_body.h"

class b2Joint;

namespace tidewake {

class Joint : public Component {
public:
    Vec2 Anchor;          // in the space of this object
    Vec2 ConnectedAnchor; // in the space of the connected object

    void Connect(RigidBody* other) { _other = other; } // null disconnects
    RigidBody* Connected() const { return _other.Live(); }

protected:
    enum class Kind : uint8_t { Hinge, Distance, Fixed };

    void OnCreate() override; // gives its object a body if it has none
    void OnStart() override;
    void OnDestroy() override;

private:
    friend PhysicsSolver;
    virtual Kind Type() const = 0;

    Weak<PhysicsWorld> _world;
    Weak<RigidBody> _body, _other;
    b2Joint* _tie = nullptr;
    std::array<const void*, 2> _tied{}; // the two Box2D bodies that _tie connects
    std::array<Vec2, 2> _anchors;       // of _tie, each in the space of its body
};

class HingeJoint : public Joint {
    Kind Type() const override { return Kind::Hinge; }
};

class FixedJoint : public Joint { // keeps the relative placement that the bodies had when connected
    Kind Type() const override { return Kind::Fixed; }
};

class DistanceJoint : public Joint {
public:
    float Distance = 1;
    bool MaxOnly = false; // like a rope: it pulls, but doesn't push

private:
    Kind Type() const override { return Kind::Distance; }
};

}
