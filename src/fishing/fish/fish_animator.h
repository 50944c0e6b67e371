// Makes a drawn fish swim: its body is a strip of columns that a wave runs through, and its fins flap in step.
#pragma once

#include "engine/motion/curve.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/picture.h"

namespace tidewake {

// How a species swims; the kinds are drawn up beside the drawings, in swimming.mjs.
struct FishAnimationSettings {
    Curve EfficiencyCurve;                     // how far each part of the body bends
    float AnimationCycles = 1;                 // waves along the body, for each one a second
    float AnimationAmplitude = 10;             // degrees, in depth: on the screen what bends gets narrower
    float AnimationFrequency = 0.75f;          // waves a second at speed 1
    float FinFrequency = 1, FinAmplitude = 50; // degrees

    template<class Visitor> void Fields(Visitor& field) { // the curve is read apart
        field("AnimationCycles", AnimationCycles);
        field("AnimationAmplitude", AnimationAmplitude);
        field("AnimationFrequency", AnimationFrequency);
        field("FinFrequency", FinFrequency);
        field("FinAmplitude", FinAmplitude);
    }
};

class FishAnimator : public Component {
public:
    // Builds the fish from the pictures of a folder, the middle of its body at zero.
    FishAnimator& Setup(const std::string& folder, const char* fishId);

    void SetSpeed(float speed) { _speedSet = _forceMaxAnimationSpeed ? MAX_SPEED : std::clamp(speed, 0.f, MAX_SPEED); }
    void SetForceMaxAnimationSpeed(bool force) { _forceMaxAnimationSpeed = force; }
    void SetMouthOpened(bool opened);
    bool IsVisible() const { return _body->WasDrawn(); }
    Vec2 Mouth() const { return _mouth; } // from the middle of the body
    Vec2 Size() const { return _size; }
    SceneObject& MeshPivot() const { return _body->Object(); }

    FishAnimationSettings Settings;

protected:
    void OnUpdate() override;

private:
    static constexpr float VERTEX_SPACING = 0.1f, MAX_SPEED = 2; // world units

    void BuildMesh(const Picture& picture);

    MeshRenderer* _body = nullptr;
    Weak<SceneObject> _finFront, _finBack, _mouthOpen, _mouthClosed;
    Vec2 _mouth, _size;
    float _time = 0, _angle = 0;
    float _speed = 1, _speedSet = 1;
    bool _forceMaxAnimationSpeed = false;
};

}
