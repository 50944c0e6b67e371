// Fades an entity in and out, with everything on it. It begins invisible.
#pragma once

#include "engine/component.h"

namespace tidewake {

class EntityFader : public Component {
public:
    void FadeIn() { DoFade(1); }
    void FadeOut() { DoFade(0); }
    void Apply(); // also to what is new on it

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void DoFade(float target) { _target = target; }

    static constexpr float DURATION = 0.5f; // seconds of a whole fade
    float _current = 0, _target = 0;
};

}
