// The part of PhysicsSolver that creates Box2D's joints.

#include "engine/physics/physics_solver.h"

namespace tidewake {

void PhysicsSolver::Add(Joint& joint) { _joints.push_back(&joint); }

void PhysicsSolver::Remove(Joint& joint) {
    std::erase(_joints, &joint);
    Drop(joint);
}

void PhysicsSolver::Drop(Joint& joint) {
    if (joint._tie) _world.DestroyJoint(std::exchange(joint._tie, nullptr));
}

void PhysicsSolver::SayGoodbye(b2Joint* joint) { PartOf<Joint>(joint->GetUserData())._tie = nullptr; }

// Sets the lengths only if they have changed, since any change makes Box2D forget the force in the joint.
static void SetLength(b2DistanceJoint& tie, const DistanceJoint& joint) {
    float longest = std::max(joint.Distance, b2_linearSlop), shortest = joint.MaxOnly ? b2_linearSlop : longest;
    if (tie.GetMaxLength() == longest && tie.GetMinLength() == shortest) return;
    tie.SetMinLength(0);
    tie.SetMaxLength(longest);
    tie.SetMinLength(shortest);
    tie.SetLength(longest);
}

// True if a rope is so slack that its ends are closer than half its length. Such a rope gets no joint in Box2D, because
// Box2D always keeps the ends of a distance joint slightly apart, so that they couldn't pass each other.
static bool IsLoose(const Joint& joint, const RigidBody& other) {
    auto* line = dynamic_cast<const DistanceJoint*>(&joint);
    if (!line || !line->MaxOnly) return false;
    Vec3 way = other.Object().ToWorld(joint.ConnectedAnchor) - joint.Object().ToWorld(joint.Anchor);
    return way.XY().Length() < line->Distance / 2;
}

void PhysicsSolver::Tie(Joint& joint) {
    RigidBody *body = joint._body.Live(), *other = joint._other.Live();
    if (!IsOn(joint) || !body || !other || !body->_solid || !other->_solid || IsLoose(joint, *other))
        return Drop(joint);
    std::array<const void*, 2> solids{body->_solid, other->_solid};
    std::array<Vec2, 2> anchors{ToSolid(joint.Object(), joint.Anchor, body),
                                ToSolid(other->Object(), joint.ConnectedAnchor, other)};
    if (!joint._tie || joint._tied != solids || !std::ranges::equal(anchors, joint._anchors, AreSame)) {
        Drop(joint);
        joint._tied = solids;
        joint._anchors = anchors;
        joint._tie = NewTie(joint, *body->_solid, *other->_solid);
    }
    if (joint.Type() == Joint::Kind::Distance)
        SetLength(static_cast<b2DistanceJoint&>(*joint._tie), static_cast<const DistanceJoint&>(joint));
}

b2Joint* PhysicsSolver::NewTie(Joint& joint, b2Body& solid, b2Body& other) {
    auto make = [&](b2JointDef&& definition) {
        definition.bodyA = &solid;
        definition.bodyB = &other;
        definition.userData.pointer = Mark(joint);
        return _world.CreateJoint(&definition);
    };
    b2Vec2 anchor = ToSolver(joint._anchors[0]), otherAnchor = ToSolver(joint._anchors[1]);
    switch (joint.Type()) {
    case Joint::Kind::Hinge: {
        b2RevoluteJointDef hinge;
        hinge.localAnchorA = anchor;
        hinge.localAnchorB = otherAnchor;
        return make(std::move(hinge));
    }
    case Joint::Kind::Distance: {
        b2DistanceJointDef line;
        line.localAnchorA = anchor;
        line.localAnchorB = otherAnchor;
        return make(std::move(line));
    }
    case Joint::Kind::Fixed: {
        b2WeldJointDef weld;
        weld.Initialize(&solid, &other, solid.GetWorldPoint(anchor));
        return make(std::move(weld));
    }
    }
    return nullptr;
}

}
