#include "engine/physics/collider.h"

#include "engine/physics/physics_solver.h"
#include "engine/physics/physics_world.h"

namespace tidewake {

void Collider::OnStart() {
    _world = PhysicsWorld::Above(*this);
    if (_world) _world->Solver().Add(*this);
}

void Collider::OnDestroy() {
    if (_world) _world->Solver().Remove(*this);
}

void BoxCollider::AddOutline(std::vector<Vec2>& points) const {
    for (Vec2 corner : {Vec2{-0.5f, -0.5f}, Vec2{0.5f, -0.5f}, Vec2{0.5f, 0.5f}, Vec2{-0.5f, 0.5f}})
        points.push_back(Center + corner * Size);
}

void CircleCollider::AddOutline(std::vector<Vec2>& points) const {
    points.push_back(Center);
    points.push_back(Center + Vec2{Radius, 0});
}

void EdgeCollider::AddOutline(std::vector<Vec2>& points) const {
    points.insert(points.end(), Points.begin(), Points.end());
}

}
