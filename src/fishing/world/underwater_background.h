// The background under water: the colour of the water, beams of light, distant reefs, and shoals and wrecks between
// them.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class GameCameraController;
class SpriteRenderer;
class LightBeam;
class Jellyfish;

class UnderwaterBackground : public Component {
public:
    // The skin is the folder of the world's pictures, such as "WorldTropical".
    UnderwaterBackground& Setup(const std::string& skin, GameCameraController& camera, Rect world);
    void SetTint(Color tint);

private:
    void AddWater(const std::string& pictures, Rect world);
    void AddReefs(const std::string& pictures, const GameCameraController& camera, Rect world);
    void AddLight(Rect world);
    void AddBubbles(Rect world);
    void AddJellyfish(const GameCameraController& camera, Rect world);

    SpriteRenderer* _water = nullptr;
    SceneObject* _reefs = nullptr; // the reefs, and the shoals and wrecks between them
    std::vector<LightBeam*> _beams;
    std::vector<Jellyfish*> _jellyfish;
    GameCameraController* _camera = nullptr;
    Color _deepest; // colour of the water at the bottom
};

// A beam of light that comes down from the surface and slowly gets brighter and darker.
class LightBeam : public Component {
public:
    LightBeam& Setup(class Random& random);
    void SetTint(Color tint); // at night, there are no beams

protected:
    void OnUpdate() override;

private:
    Color _tint;
    float _period = 0, _phase = 0;
};

// A distant jellyfish that rises and sinks, and glows at night. It can't be caught.
class Jellyfish : public Component {
public:
    Jellyfish& Setup(class Random& random);
    void SetTint(Color tint);

protected:
    void OnUpdate() override;

private:
    Vec3 _home;
    float _size = 1, _phase = 0;
};

// A distant shoal that swims back and forth. It can't be caught.
class FarShoal : public Component {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Vec3 _home;
};

}
