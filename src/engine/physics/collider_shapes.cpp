// The part of PhysicsSolver that turns colliders into Box2D shapes.

#include "engine/physics/physics_solver.h"

namespace tidewake {

void PhysicsSolver::Add(Collider& collider) {
    _colliders.push_back(&collider);
    _bodiesChanged = true;
}

void PhysicsSolver::Remove(Collider& collider) {
    std::erase(_colliders, &collider);
    Drop(collider);
}

void PhysicsSolver::Drop(Collider& collider) {
    for (b2Fixture* fixture : std::exchange(collider._fixtures, {})) fixture->GetBody()->DestroyFixture(fixture);
}

void PhysicsSolver::SayGoodbye(b2Fixture* fixture) { PartOf<Collider>(fixture->GetUserData())._fixtures.clear(); }

void PhysicsSolver::FindBody(Collider& collider) {
    RigidBody* body = nullptr;
    for (SceneObject* object = &collider.Object(); object && object != &_space && !body; object = object->Parent())
        body = object->Get<RigidBody>();
    if (collider._body == body) return;
    Drop(collider);
    collider._body = body;
}

// Converts a point from an object's space to the space of its body in Box2D, which has no scale. Without a body,
// converts the point to the space of the physics world.
Vec2 PhysicsSolver::ToSolid(const SceneObject& object, Vec2 point, const RigidBody* body) const {
    Vec2 inWorld = _space.ToLocal(object.ToWorld(point)).XY();
    if (!body) return inWorld;
    BodyPose pose = PoseOf(body->Object());
    return Turned(inWorld - pose.Position, -pose.Rotation);
}

// Replaces the shapes of a collider if its outline has changed, for example because its object was scaled.
void PhysicsSolver::Fit(Collider& collider) {
    const RigidBody* body = collider._body.Get();
    b2Body& solid = body ? *body->_solid : *_ground;
    if (!solid.IsEnabled()) return;
    _outline.clear();
    if (IsOn(collider)) collider.AddOutline(_outline);
    for (Vec2& point : _outline) point = ToSolid(collider.Object(), point, body);
    if (!collider._fixtures.empty() && std::ranges::equal(_outline, collider._outline, AreSame)) {
        for (b2Fixture* fixture : collider._fixtures) fixture->SetFriction(collider.Friction);
        return;
    }
    Drop(collider);
    collider._outline = _outline;
    AddShapes(collider, solid);
}

void PhysicsSolver::AddShapes(Collider& collider, b2Body& solid) {
    b2FixtureDef definition;
    definition.userData.pointer = Mark(collider);
    definition.friction = collider.Friction;
    definition.restitution = collider.Bounce;
    auto add = [&](const b2Shape& shape) {
        definition.shape = &shape;
        collider._fixtures.push_back(solid.CreateFixture(&definition));
    };
    const std::vector<Vec2>& outline = collider._outline;
    // True if two points are far enough apart: Box2D doesn't accept thinner shapes.
    auto isWide = [&](size_t a, size_t b) { return (outline[a] - outline[b]).Length() > 4 * b2_linearSlop; };
    switch (collider.Shape()) {
    case Collider::Kind::Polygon:
        if (outline.size() == 4 && isWide(0, 1) && isWide(1, 2)) {
            b2PolygonShape polygon;
            b2Vec2 corners[4];
            std::ranges::transform(outline, corners, ToSolver);
            polygon.Set(corners, 4);
            add(polygon);
        }
        break;
    case Collider::Kind::Circle:
        if (outline.size() == 2 && isWide(0, 1)) {
            b2CircleShape circle;
            circle.m_p = ToSolver(outline[0]);
            circle.m_radius = (outline[1] - outline[0]).Length();
            add(circle);
        }
        break;
    case Collider::Kind::Line:
        for (size_t i = 1; i < outline.size(); ++i)
            if (isWide(i - 1, i)) {
                b2EdgeShape edge;
                edge.SetTwoSided(ToSolver(outline[i - 1]), ToSolver(outline[i]));
                add(edge);
            }
        break;
    }
}

}
