// The background above the water: sky, sun or moon, drifting clouds, and two layers of shore.
#pragma once

#include "engine/component.h"
#include "engine/random.h"
#include "engine/vector.h"

namespace tidewake {

class EnvironmentManager;
class GameCameraController;
class Parallax;

class Sky : public Component {
public:
    Sky& Setup(const std::string& skin, const GameCameraController& camera, EnvironmentManager& environmentManager,
               Rect world, int randomSeed);

private:
    void AddClouds(const GameCameraController& camera, EnvironmentManager& environmentManager, Rect world);

    std::optional<Random> _random; // shared by the clouds
};

// A row of adjoining pictures, every other one mirrored. It is as wide as the part that the camera can ever see.
struct BackgroundLayer {
    static SceneObject& Create(SceneObject& parent, const GameCameraController& camera, float worldWidth, Vec3 position,
                               float scale, const std::function<void(SceneObject&)>& addPicture, float pictureWidth);
};

// Keeps a light in the sky, such as the sun, at the same place on the screen, wherever the camera goes.
class HeavenlyLight : public Component {
public:
    // place.X is measured from the left edge of the view if side is -1, and from the right edge if side is 1.
    void Setup(const GameCameraController& camera, float side, Vec3 place) {
        _camera = &camera, _side = side, _place = place;
    }

protected:
    static constexpr int LATE_ORDER = 2;
    void OnLateUpdate() override;

private:
    const GameCameraController* _camera = nullptr;
    float _side = 0;
    Vec3 _place;
};

// The reflection of the sun or the moon on the water: strokes that grow wider and narrower at different times. Off in
// power-saving mode.
class Glitter : public Component {
public:
    Glitter& Setup(EnvironmentManager& environmentManager);

protected:
    void OnUpdate() override;
};

class SkyParallax : public Component { // one cloud
public:
    SkyParallax& Setup(const GameCameraController& camera, EnvironmentManager& environmentManager, Rect world,
                       Random& random, int index);

protected:
    static constexpr int LATE_ORDER = 2;
    void OnLateUpdate() override;

private:
    Parallax* _parallax = nullptr;
    Random* _random = nullptr;
    Rect _world;
    float _currentSpeed = 0; // world units a second
};

}
