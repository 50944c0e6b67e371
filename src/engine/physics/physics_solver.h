// The Box2D side of a physics world: turns bodies, colliders and joints into its solids, shapes and ties, and keeps
// them in step. Only the parts of physics know it.
#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/joint.h"
#include "engine/scene_object.h"

#include <box2d/box2d.h>

namespace tidewake {

class PhysicsSolver : b2ContactFilter, b2DestructionListener {
public:
    explicit PhysicsSolver(const SceneObject& space); // in whose coordinates everything lies

    void Add(RigidBody& body);
    void Add(Collider& collider);
    void Add(Joint& joint);
    void Remove(RigidBody& body);
    void Remove(Collider& collider);
    void Remove(Joint& joint);
    void KeepApart(int layerA, int layerB);

    void Step(float seconds, Vec2 gravity);
    void Show(float share); // places the objects, from the step before last to the last one
    BodyPose PoseOf(const SceneObject& object) const;
    RigidBody* BodyAt(Vec2 point) const;

private:
    bool ShouldCollide(b2Fixture* a, b2Fixture* b) override;
    void SayGoodbye(b2Joint* joint) override; // Box2D takes away what hangs on a body that goes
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
    b2Body* _ground;                 // carries the colliders that have no body
    std::array<uint32_t, 32> _meets; // a bit for each other layer

    std::vector<RigidBody*> _bodies;
    std::vector<Collider*> _colliders;
    std::vector<Joint*> _joints;
    bool _bodiesChanged = false;
    std::vector<Vec2> _outline; // of the collider in hand
};

constexpr float SAME = 0.002f; // outlines and anchors that lie closer need no new shape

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
