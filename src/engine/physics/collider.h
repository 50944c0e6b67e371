// The outlines of solid objects. A collider belongs to the nearest rigid body on its object or above it. Without a
// rigid body, physics doesn't move the collider. PhysicsWorld::IgnoreCollisions sets which layers pass through each
// other.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

class b2Fixture;

namespace tidewake {

class PhysicsSolver;
class PhysicsWorld;
class RigidBody;

class Collider : public Component {
public:
    float Friction = 0.4f;
    float Bounce = 0;

protected:
    enum class Kind : uint8_t { Polygon, Circle, Line };

    void OnStart() override;
    void OnDestroy() override;

private:
    friend PhysicsSolver;

    virtual Kind Shape() const = 0;
    virtual void AddOutline(std::vector<Vec2>& points) const = 0; // in the object's space

    Weak<PhysicsWorld> _world;
    Weak<RigidBody> _body;
    std::vector<b2Fixture*> _fixtures;
    std::vector<Vec2> _outline; // the outline, in the body's space, from which the fixtures were made
};

class BoxCollider : public Collider {
public:
    Vec2 Center;
    Vec2 Size{1, 1};

private:
    Kind Shape() const override { return Kind::Polygon; }
    void AddOutline(std::vector<Vec2>& points) const override;
};

class CircleCollider : public Collider {
public:
    Vec2 Center;
    float Radius = 0.5f;

private:
    Kind Shape() const override { return Kind::Circle; }
    void AddOutline(std::vector<Vec2>& points) const override; // the centre and a point on the rim
};

// A chain of lines, solid from both sides.
class EdgeCollider : public Collider {
public:
    std::vector<Vec2> Points;

private:
    Kind Shape() const override { return Kind::Line; }
    void AddOutline(std::vector<Vec2>& points) const override;
};

}
