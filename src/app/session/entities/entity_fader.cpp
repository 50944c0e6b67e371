#include "app/session/entities/entity_fader.h"

#include "engine/render/renderer.h"
#include "engine/scene.h"

namespace tidewake {

void EntityFader::OnCreate() { SetAlphaBelow(Object(), 0); }

void EntityFader::OnUpdate() {
    if (_current == _target) return;
    float step = Scene().Time().Step / DURATION;
    _current += std::clamp(_target - _current, -step, step);
    SetAlphaBelow(Object(), _current);
}

}
