// Draws the line from the rod's tip to the hook. Until the cast, the line is straight; afterwards, it swings a little
// behind the hook.
#pragma once

#include "engine/render/line_renderer.h"

namespace tidewake {

class FishingLineRenderer : public Component {
public:
    FishingLineRenderer& Setup(SceneObject& rod, const std::string& linePath);
    void SetHook(SceneObject& hook) { _hook = hook; }
    void Lock() { _locked = true; }
    void Unlock();
    // Lets the broken line whip back to the rod and fade out, and then destroys its object.
    void Snap();
    bool HasSnapped() const { return _snappedAt > 0; }
    // Both are from 0 to 1. A line under tension trembles, the more the stronger the fish is.
    void SetTension(float tension, float strength) { _tension = tension, _strength = strength; }
    void SetJerk(float jerk) { _jerk = jerk; } // from 0 to 1: how much the line trembles after a bite

protected:
    static constexpr int LATE_ORDER = 2;
    void OnFixedUpdate() override;
    void OnLateUpdate() override;

private:
    void DrawSnapped();

    static constexpr int KNOTS = 6; // points of the line between its two ends
    struct Knot {
        Vec2 Position, Velocity;
    };

    Weak<SceneObject> _rod, _hook;
    LineRenderer* _line = nullptr;
    std::array<Knot, KNOTS> _knots;
    Vec2 _rodEnd, _hookEnd;
    float _tension = 0, _strength = 0, _jerk = 0;
    double _snappedAt = 0; // game time, or 0 while the line is whole
    bool _locked = true;
};

}
