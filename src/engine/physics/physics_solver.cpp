#include "engine/physics/physics_solver.h"

#include "engine/log.h"

namespace tidewake {

constexpr int VELOCITY_ROUNDS = 8, POSITION_ROUNDS = 3; // iterations per step

PhysicsSolver::PhysicsSolver(const SceneObject& space) : _space(space) {
    _meets.fill(~0u);
    _world.SetAllowSleeping(false);
    _world.SetContactFilter(this);
    _world.SetDestructionListener(this);
    b2BodyDef standing;
    _ground = _world.CreateBody(&standing);
}

void PhysicsSolver::Add(RigidBody& body) {
    _bodies.push_back(&body);
    _bodiesChanged = true;
}

void PhysicsSolver::Remove(RigidBody& body) {
    std::erase(_bodies, &body);
    _bodiesChanged = true;
    if (body._solid) _world.DestroyBody(std::exchange(body._solid, nullptr));
}

void PhysicsSolver::IgnoreCollisions(int layerA, int layerB) {
    _meets[size_t(layerA)] &= ~(1u << layerB);
    _meets[size_t(layerB)] &= ~(1u << layerA);
}

bool PhysicsSolver::ShouldCollide(b2Fixture* a, b2Fixture* b) {
    auto layer = [](b2Fixture* fixture) { return PartOf<Collider>(fixture->GetUserData()).Object().Layer(); };
    return _meets[size_t(layer(a))] >> layer(b) & 1;
}

RigidBody* PhysicsSolver::BodyAt(Vec2 point) const {
    struct Query : b2QueryCallback {
        b2Vec2 Point;
        b2Body* Found = nullptr;
        bool ReportFixture(b2Fixture* fixture) override {
            if (fixture->GetBody()->GetUserData().pointer && fixture->TestPoint(Point)) Found = fixture->GetBody();
            return !Found;
        }
    } query;
    query.Point = ToSolver(_space.ToLocal(point).XY());
    _world.QueryAABB(&query, {query.Point, query.Point});
    return query.Found ? &PartOf<RigidBody>(query.Found->GetUserData()) : nullptr;
}

BodyPose PhysicsSolver::PoseOf(const SceneObject& object) const {
    return {_space.ToLocal(object.WorldPosition()).XY(), object.WorldRotation() - _space.WorldRotation()};
}

void PhysicsSolver::Step(float seconds, Vec2 gravity) {
    for (RigidBody* body : _bodies) Place(*body);
    if (std::exchange(_bodiesChanged, false))
        for (Collider* collider : _colliders) FindBody(*collider);
    for (Collider* collider : _colliders) Fit(*collider);
    for (Joint* joint : _joints) Tie(*joint);
    for (RigidBody* body : _bodies) Push(*body);

    _world.SetGravity(ToSolver(gravity));
    _world.Step(seconds, VELOCITY_ROUNDS, POSITION_ROUNDS);

    for (RigidBody* body : _bodies) {
        const b2Body& solid = *body->_solid;
        if (!solid.IsEnabled()) continue;
        body->_before = body->_pose;
        body->_pose = {FromSolver(solid.GetPosition()), solid.GetAngle() / DEGREES};
        body->Velocity = FromSolver(solid.GetLinearVelocity());
        body->AngularVelocity = solid.GetAngularVelocity() / DEGREES;
        if (body->Kinematic) body->_shown = {body->Object().Position().XY(), body->Object().Rotation()};
    }
}

void PhysicsSolver::Show(float share) {
    for (RigidBody* body : _bodies) {
        if (!body->_solid || !body->_solid->IsEnabled() || body->Kinematic) continue;
        SceneObject& object = body->Object();
        Vec3 position = _space.ToWorld(Vec3(Lerp(body->_before.Position, body->_pose.Position, share)));
        object.SetWorldPosition({position.X, position.Y, object.WorldPosition().Z});
        object.SetWorldRotation(Lerp(body->_before.Rotation, body->_pose.Rotation, share) + _space.WorldRotation());
        body->_shown = {object.Position().XY(), object.Rotation()};
    }
}

// Copies a body's settings to Box2D. If code has moved its object, moves the body there, too.
void PhysicsSolver::Place(RigidBody& body) {
    BodyPose pose = body.Pose();
    if (!body._solid) {
        b2BodyDef definition;
        definition.userData.pointer = Mark(body);
        definition.enabled = false;
        body._solid = _world.CreateBody(&definition);
        _bodiesChanged = true;
    }
    b2Body& solid = *body._solid;
    solid.SetEnabled(body.Simulated && IsOn(body));
    if (!solid.IsEnabled()) return;
    solid.SetType(body.Kinematic ? b2_kinematicBody : b2_dynamicBody);
    solid.SetFixedRotation(body.FreezeRotation);
    solid.SetBullet(body.Continuous);
    solid.SetLinearDamping(body.Drag);
    solid.SetAngularDamping(body.AngularDrag);
    solid.SetGravityScale(body.GravityScale);

    if (body.Kinematic) {
        body.Velocity = {};
        body.AngularVelocity = 0;
    }
    bool moved = pose.Position != body._pose.Position, turned = pose.Rotation != body._pose.Rotation;
    if (moved) body._before.Position = body._pose.Position = pose.Position;
    if (turned) body._before.Rotation = body._pose.Rotation = pose.Rotation;
    if (moved || turned) solid.SetTransform(ToSolver(pose.Position), pose.Rotation * DEGREES);
}

// The mass is a setting of the body. Its colliders only determine how the mass is distributed.
static b2MassData MassOf(const RigidBody& body, const b2Body& solid) {
    b2MassData all{0, {0, 0}, 0}; // "{}" would leave the centre unset
    for (const b2Fixture* fixture = solid.GetFixtureList(); fixture; fixture = fixture->GetNext()) {
        b2MassData part;
        fixture->GetShape()->ComputeMass(&part, 1);
        all.mass += part.mass;
        all.center += part.mass * part.center;
        all.I += part.I;
    }
    b2Vec2 center = ToSolver(body.CenterOfMass);
    float inertia = body.Inertia;
    if (!inertia && all.mass > 0) {
        all.center *= 1 / all.mass;
        float spread = all.I / all.mass - b2Dot(all.center, all.center);
        inertia = body.Mass * (spread + b2DistanceSquared(center, all.center));
    }
    float aroundOrigin = body.Mass * b2Dot(center, center);
    if (inertia <= 1e-5f * aroundOrigin) return {body.Mass, center, 0}; // without colliders, a body can't turn
    return {body.Mass, center, inertia + aroundOrigin};
}

void PhysicsSolver::Push(RigidBody& body) {
    b2Body& solid = *body._solid;
    Vec2 force = std::exchange(body._force, {});
    if (!solid.IsEnabled()) return;
    if (!body.Kinematic) {
        b2MassData mass = MassOf(body, solid);
        solid.SetMassData(&mass);
    }
    if (!std::isfinite(body.Velocity.Length() + body.AngularVelocity + force.Length())) {
        LogWarning("\"" + body.Object().Name() + "\" was given a speed or force that is not a number; it stops");
        body.Velocity = force = {};
        body.AngularVelocity = 0;
    }
    solid.SetLinearVelocity(ToSolver(body.Velocity));
    solid.SetAngularVelocity(body.AngularVelocity * DEGREES);
    solid.ApplyForceToCenter(ToSolver(force), true);
}

}
