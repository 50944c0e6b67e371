// What stands above the water: sky, sun or moon, drifting clouds, and the shores in two layers.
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

// A row of pictures that join, every other one mirrored, as wide as the camera can ever see of it.
struct BackgroundLayer {
    static SceneObject& Create(SceneObject& parent, const GameCameraController& camera, float worldWidth, Vec3 position,
                               float scale, const std::function<void(SceneObject&)>& addPicture, float pictureWidth);
};

// Too far away to move on the screen, however far the boat goes
class HeavenlyLight : public Component {
public:
    // side: from which edge of the view the place's x counts, the left (-1) or the right one (1)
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

// The path of light below sun or moon: strokes that widen and narrow, no two alike. Who saves power goes without.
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
