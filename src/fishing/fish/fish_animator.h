// Makes a fish swim: a wave runs through the columns of its body's mesh, and its fins flap.
#pragma once

#include "engine/motion/curve.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/picture.h"

namespace tidewake {

// How a species swims. The values come from assets/drawing/swimming.mjs.
struct FishAnimationSettings {
    Curve EfficiencyCurve;     // how far each part of the body bends
    float AnimationCycles = 1; // AnimationCycles * AnimationFrequency is the number of waves along the body
    // At speed 2, parts of the body turn up to this many degrees away from the viewer, which makes them look narrower.
    float AnimationAmplitude = 10;
    float AnimationFrequency = 0.75f;          // waves a second at speed 1
    float FinFrequency = 1, FinAmplitude = 50; // beats a second at speed 1, and how many degrees the fins turn

    // All fields except EfficiencyCurve, which fish_animator.cpp reads separately.
    template<class Visitor> void Fields(Visitor& field) {
        field("AnimationCycles", AnimationCycles);
        field("AnimationAmplitude", AnimationAmplitude);
        field("AnimationFrequency", AnimationFrequency);
        field("FinFrequency", FinFrequency);
        field("FinAmplitude", FinAmplitude);
    }
};

class FishAnimator : public Component {
public:
    // Builds the fish from the pictures in a folder. The middle of its body is at the origin.
    FishAnimator& Setup(const std::string& folder, const char* fishId);

    void SetSpeed(float speed) { _speedSet = _forceMaxAnimationSpeed ? MAX_SPEED : std::clamp(speed, 0.f, MAX_SPEED); }
    void SetForceMaxAnimationSpeed(bool force) { _forceMaxAnimationSpeed = force; }
    void SetMouthOpened(bool opened);
    bool IsVisible() const { return _body->WasDrawn(); }
    Vec2 Mouth() const { return _mouth; } // relative to the middle of the body
    Vec2 Size() const { return _size; }
    SceneObject& MeshPivot() const { return _body->Object(); }

    FishAnimationSettings Settings;
    float FinBoost = 1; // multiplies Settings.FinAmplitude

protected:
    void OnUpdate() override;

private:
    // VERTEX_SPACING is in world units. MAX_SPEED is twice the speed of a calm fish.
    static constexpr float VERTEX_SPACING = 0.1f, MAX_SPEED = 2;

    void BuildMesh(const Picture& picture);

    MeshRenderer* _body = nullptr;
    Weak<SceneObject> _finFront, _finBack, _mouthOpen, _mouthClosed;
    Vec2 _mouth, _size;
    float _time = 0, _angle = 0;
    float _speed = 1, _speedSet = 1;
    bool _forceMaxAnimationSpeed = false;
};

}
