#include "app/session/entities/entity_fader.h"

#include "engine/render/renderer.h"
#include "engine/scene.h"

namespace tidewake {

void EntityFader::Apply() { SetAlphaBelow(Object(), _current); }
void EntityFader::OnCreate() { Apply(); }

void EntityFader::OnUpdate() {
    if (_current == _target) return;
    float step = Scene().Time().Step / DURATION;
    _current += std::clamp(_target - _current, -step, step);
    Apply();
}

}
