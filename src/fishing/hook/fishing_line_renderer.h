// Draws the line from the rod's tip to the hook. Until the cast, the line is straight; afterwards, it swings a little
// behind the hook.
#pragma once

#include "engine/render/line_renderer.h"
#include "engine/scene.h"

namespace tidewake {

class FishingLineRenderer : public Component {
public:
    FishingLineRenderer& Setup(SceneObject& rod, const std::string& linePath);
    void SetHook(SceneObject& hook) { _hook = hook; }
    void Lock() { _locked = true; }
    void Unlock();
    void SetTension(float tension) { _tension = tension; } // from 0 to 1; a line under high tension turns red

protected:
    static constexpr int LATE_ORDER = 2;
    void OnFixedUpdate() override;
    void OnLateUpdate() override;

private:
    static constexpr int KNOTS = 6; // points of the line between its two ends
    struct Knot {
        Vec2 Position, Velocity;
    };

    Weak<SceneObject> _rod, _hook;
    LineRenderer* _line = nullptr;
    std::array<Knot, KNOTS> _knots;
    Vec2 _rodEnd, _hookEnd;
    float _tension = 0;
    bool _locked = true;
};

}
