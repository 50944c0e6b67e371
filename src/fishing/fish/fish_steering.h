// The force by which a fish swims towards something or away from it.
#pragma once

#include "app/session/entities/entity.h"

namespace tidewake {

class FishEntity;

enum class FishSteeringBehavior : uint8_t { None = 0, Flee = 1, Seek = 2 }; // bits that can be combined
enum class Urgency : uint8_t { None, Low, Mid, High, Top };

class FishSteering {
public:
    explicit FishSteering(FishEntity& fish) : _fish(fish) {}

    void SetBehaviors(FishSteeringBehavior mask) { _behaviorsMask = mask; }
    void ClearBehaviors() { _behaviorsMask = FishSteeringBehavior::None; }
    void SetTarget(Entity& entity) {
        _targetEntity = entity;
        _targetPosition.reset();
    }
    void SetTarget(Vec2 point) {
        _targetEntity = nullptr;
        _targetPosition = point;
    }
    void SetFleeUrgency(Urgency urgency) { _fleeUrgency = urgency; }
    void SetSeekUrgency(Urgency urgency) { _seekUrgency = urgency; }
    void SetSeekBoost(float boost) { _seekBoost = boost; }
    void ClearSeekBoost() { _seekBoost = 1; }

    Vec2 Calculate(); // the force for the next fixed step

private:
    bool Has(FishSteeringBehavior behavior) const { return int(_behaviorsMask) & int(behavior); }
    Vec2 Seek(Vec2 target) const;
    Vec2 Flee(Vec2 target);
    void Accumulate(Vec2& steering, Vec2 extra) const;

    FishEntity& _fish;
    Weak<Entity> _targetEntity;
    std::optional<Vec2> _targetPosition;
    FishSteeringBehavior _behaviorsMask = FishSteeringBehavior::None;
    Urgency _fleeUrgency = Urgency::None, _seekUrgency = Urgency::None;
    float _fleeDeviation = 0; // degrees; 0 flees directly away from the target
    float _seekBoost = 1;
};

}
