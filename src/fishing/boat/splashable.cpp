#include "fishing/boat/splashable.h"

#include "app/session/entities/entity_messages.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/world/water_renderer.h"

namespace tidewake {

void Splashable::OnFixedUpdate() {
    constexpr float FASTEST = 30; // world units a second; anything faster has been repositioned, and doesn't splash
    Vec3 position = Object().Position();
    if (_inWater && *_inWater != IsInWater()) {
        Vec3 velocity = (position - _lastPosition) * (1 / Scene().Time().FixedStep);
        if (velocity.XY().Length() < FASTEST)
            _entity->Send(EMWaterSplash(*_entity, {position.X, 0, position.Z}, velocity));
    }
    _inWater = IsInWater();
    _lastPosition = position;
}

void BoatWave::OnFixedUpdate() {
    constexpr float PUSH = 0.07f;
    Vec3 position = Object().Position();
    if (_lastPosition && _water) {
        float speed = std::abs(position.X - _lastPosition->X) / Scene().Time().FixedStep;
        // If another player's boat is updated late, it catches up faster than boats can go. Limit its wave.
        _water->Splash(*_lastPosition, {0, -std::min(speed, BoatEntity::MOST_SPEED) * PUSH});
    }
    _lastPosition = position;
}

}
