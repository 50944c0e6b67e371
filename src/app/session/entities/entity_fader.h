// Fades an entity in and out, with everything attached to it. The entity is invisible at first.
#pragma once

#include "engine/component.h"

namespace tidewake {

class EntityFader : public Component {
public:
    void FadeIn() { DoFade(1); }
    void FadeOut() { DoFade(0); }
    void Apply(); // sets the current opacity again, for newly attached objects

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void DoFade(float target) { _target = target; }

    static constexpr float DURATION = 0.5f; // seconds for a full fade
    float _current = 0, _target = 0;
};

}
