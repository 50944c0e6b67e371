#include "fishing/world/parallax.h"

#include "fishing/world/sea_order.h"

namespace tidewake {

Parallax& Parallax::Setup(SceneObject& target) {
    _target = target;
    _lastTargetX = target.WorldPosition().X;
    _offsetX = Object().WorldPosition().X - _lastTargetX;
    float far =
        std::clamp((Object().WorldPosition().Z - SeaOrder::Shore) / (SeaOrder::Sky - SeaOrder::Shore), 0.f, 1.f);
    _parallaxFactor = Lerp(0.4f, 0.2f, far);
    return *this;
}

Parallax& Parallax::SetPace(float pace) {
    _parallaxFactor = pace;
    return *this;
}

void Parallax::SetPosition(Vec3 position) {
    Object().SetPosition(position);
    _offsetX = position.X;
}

void Parallax::OnLateUpdate() {
    if (!_target.Live()) return;
    float x = _target->WorldPosition().X;
    _offsetX += (_lastTargetX - x) * _parallaxFactor;
    _lastTargetX = x;
    Vec3 position = Object().WorldPosition();
    Object().SetWorldPosition({x + _offsetX, position.Y, position.Z});
}

}
