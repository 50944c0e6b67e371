// A demo that shows the worlds without a server. Buttons switch the world and generate a new floor, and the arrow keys
// move the camera.
#pragma once

#include "app/session/entities/entity_manager.h"
#include "common/input_manager.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameCameraController;
class OrvelButton;
class OrvelLabel;
class World;

class TestWorldView : public OrvelView {
public:
    static TestWorldView& Create(OrvelCanvas& canvas);

    OrvelButton *ButtonPreviousEnvironmentType = nullptr, *ButtonNextEnvironmentType = nullptr;
    OrvelButton *ButtonPreviousWorld = nullptr, *ButtonNextWorld = nullptr, *ButtonGenerateNewGround = nullptr;
    OrvelLabel *CurrentEnvironmentLabel = nullptr, *CurrentWorldLabel = nullptr;
};

class TestWorldController : public Component {
public:
    TestWorldController& Setup(OrvelCanvas& canvas, std::shared_ptr<const GameDatabases> gameDatabases);
    const WorldConfig& GetWorldConfig() const { return _worldConfigs[_worldIndex]; }

protected:
    void OnUpdate() override;

private:
    void UpdateWorld();
    void StepWorld(int by);
    void StepMeteoStatus(int by); // shows another status on the screen, but doesn't change the weather
    void GenerateNewGround();
    void ShowMeteoStatus(MeteoStatus status);

    std::shared_ptr<const GameDatabases> _databases;
    EntityEvents _entityEvents; // required by World, but unused in this demo
    World* _world = nullptr;
    GameCameraController* _camera = nullptr;
    GameParameters _gameParameters;
    MeteoStatus _currentMeteoStatus = MeteoStatus::Day;
    TestWorldView* _view = nullptr;
    std::vector<WorldConfig> _worldConfigs;
    size_t _worldIndex = 0;
    float _currentSpeed = 0; // world units a frame
    Vec3 _pos;
};

// The entry point of the demo
class TestWorld : public Component {
protected:
    void OnCreate() override;

private:
    InputManager _input;
};

}
