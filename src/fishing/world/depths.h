// What lies behind everything that swims: the colours of the deep, beams of light, far reefs, and far life between
// them.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class GameCameraController;
class SpriteRenderer;
class LightBeam;

class Depths : public Component {
public:
    // The skin names the world's pictures: "WorldTropical".
    Depths& Setup(const std::string& skin, GameCameraController& camera, Rect world);
    void SetTint(Color tint);

private:
    void AddWater(const std::string& pictures, Rect world);
    void AddReefs(const std::string& pictures, const GameCameraController& camera, Rect world);
    void AddLight(Rect world);
    void AddBubbles(Rect world);

    SpriteRenderer* _water = nullptr;
    SceneObject* _reefs = nullptr; // and what is among them
    std::vector<LightBeam*> _beams;
    GameCameraController* _camera = nullptr;
    Color _deepest; // the water at the bottom
};

// Comes down from the surface, and swells and fades as the waves above it pass.
class LightBeam : public Component {
public:
    LightBeam& Setup(class Random& random);
    void SetTint(Color tint) { _tint = tint; }

protected:
    void OnUpdate() override;

private:
    Color _tint;
    float _period = 0, _phase = 0;
};

// A shoal too far away to catch: it swims to and fro.
class FarShoal : public Component {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Vec3 _home;
};

}
