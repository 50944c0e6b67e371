#include "fishing/fish/fish_steering.h"

#include "engine/physics/rigid_body.h"
#include "engine/random.h"
#include "fishing/fish/fish_entity.h"
#include "gamedata/fish_database.h"

namespace tidewake {

static float FactorOf(Urgency urgency) {
    constexpr float FACTORS[] = {0, 0.2f, 0.5f, 0.8f, 1};
    return FACTORS[int(urgency)];
}

Vec2 FishSteering::Seek(Vec2 target) const {
    float speed = _fish.GetMaxSpeed() * _seekBoost * FactorOf(_seekUrgency);
    return (target - _fish.Position().XY()).Normalized() * speed - _fish.Body().Velocity;
}

Vec2 FishSteering::Flee(Vec2 target) {
    _fleeDeviation = std::clamp(_fleeDeviation + Random::Global().Float(-10.f, 10.f), -90.f, 90.f);
    Vec2 away = (_fish.Position().XY() - target).Normalized();
    float sine = std::sin(_fleeDeviation * DEGREES), cosine = std::cos(_fleeDeviation * DEGREES);
    Vec2 turned{cosine * away.X - sine * away.Y, sine * away.X + cosine * away.Y};
    return turned * (_fish.GetMaxSpeed() * FactorOf(_fleeUrgency)) - _fish.Body().Velocity;
}

// Adds a change of velocity, but limits the sum of all changes to the fish's top speed.
void FishSteering::Accumulate(Vec2& steering, Vec2 extra) const {
    float left = _fish.GetMaxSpeed() - steering.Length();
    if (left > 0) steering += extra.Length() < left ? extra : extra.Normalized() * left;
}

Vec2 FishSteering::Calculate() {
    Vec2 steering;
    Entity* entity = _targetEntity.Live();
    if (entity || _targetPosition) {
        Vec2 target = entity ? entity->Position().XY() : *_targetPosition;
        if (Has(FishSteeringBehavior::Seek)) Accumulate(steering, Seek(target));
        if (Has(FishSteeringBehavior::Flee)) Accumulate(steering, Flee(target));
    }
    Vec2 force = steering * (_fish.Config().Mass / _fish.Scene().Time().FixedStep);
    float most = _fish.GetMaxForce();
    return force.Length() > most ? force.Normalized() * most : force;
}

}
