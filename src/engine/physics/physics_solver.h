// Connects a physics world to Box2D. For each RigidBody, Collider and Joint there is a body, some fixtures or a joint
// in Box2D, which are updated at every step. Only engine/physics uses this.
#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/joint.h"
#include "engine/scene_object.h"

#include <box2d/box2d.h>

namespace tidewake {

class PhysicsSolver : b2ContactFilter, b2DestructionListener {
public:
    explicit PhysicsSolver(const SceneObject& space); // Box2D uses the coordinates of this object

    void Add(RigidBody& body);
    void Add(Collider& collider);
    void Add(Joint& joint);
    void Remove(RigidBody& body);
    void Remove(Collider& collider);
    void Remove(Joint& joint);
    void IgnoreCollisions(int layerA, int layerB);

    void Step(float seconds, Vec2 gravity);
    void Show(float share); // places the objects between their last two positions; share 0 is the earlier one
    BodyPose PoseOf(const SceneObject& object) const;
    RigidBody* BodyAt(Vec2 point) const;

private:
    bool ShouldCollide(b2Fixture* a, b2Fixture* b) override;
    void SayGoodbye(b2Joint* joint) override; // Box2D calls these when it removes a body with its joints and fixtures
    void SayGoodbye(b2Fixture* fixture) override;

    void Place(RigidBody& body);
    void Push(RigidBody& body);
    void FindBody(Collider& collider);
    void Fit(Collider& collider);
    void AddShapes(Collider& collider, b2Body& solid);
    void Drop(Collider& collider);
    void Tie(Joint& joint);
    b2Joint* NewTie(Joint& joint, b2Body& solid, b2Body& other);
    void Drop(Joint& joint);
    Vec2 ToSolid(const SceneObject& object, Vec2 point, const RigidBody* body) const;

    const SceneObject& _space;
    b2World _world{{0, 0}};
    b2Body* _ground;                 // holds the colliders that have no body
    std::array<uint32_t, 32> _meets; // for each layer, one bit per layer that it collides with

    std::vector<RigidBody*> _bodies;
    std::vector<Collider*> _colliders;
    std::vector<Joint*> _joints;
    bool _bodiesChanged = false;
    std::vector<Vec2> _outline; // of the collider that is being updated
};

constexpr float SAME = 0.002f; // world units; smaller changes of outlines and anchors are ignored

inline b2Vec2 ToSolver(Vec2 v) { return {v.X, v.Y}; }
inline Vec2 FromSolver(b2Vec2 v) { return {v.x, v.y}; }
inline Vec2 Turned(Vec2 v, float degrees) {
    float sine = std::sin(degrees * DEGREES), cosine = std::cos(degrees * DEGREES);
    return {cosine * v.X - sine * v.Y, sine * v.X + cosine * v.Y};
}
inline bool AreSame(Vec2 a, Vec2 b) { return std::abs(a.X - b.X) < SAME && std::abs(a.Y - b.Y) < SAME; }

template<class Part> bool IsOn(const Part& part) { return part.IsEnabled() && part.CanRunTasks(); }
template<class Part> uintptr_t Mark(Part& part) { return reinterpret_cast<uintptr_t>(&part); }
template<class Part, class Data> Part& PartOf(const Data& data) { return *reinterpret_cast<Part*>(data.pointer); }

}
