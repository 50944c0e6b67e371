// The place of one game: sea, sky, floor and weather.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class EnvironmentManager;
class GameCameraController;
class Ground;
class MeshRenderer;
class WaterRenderer;
enum class MeteoStatus : uint8_t;
struct EntityEvents;
struct GameParameters;

class World : public Component {
public:
    World& Setup(EntityEvents& entityEvents, const GameParameters& gameParameters, GameCameraController& camera);

    WaterRenderer& Water() const { return *_water; }
    class EnvironmentManager& EnvironmentManager() const { return *_environmentManager; }
    const struct Rect& Rect() const { return _rect; }
    bool IsPointInWorld(Vec2 point) const;

private:
    void AddDepths(const std::string& skin, const GameCameraController& camera);
    void AddWalls();
    void SetTint(Color tint);
    void OnMeteoStatusChanged(MeteoStatus status);

    struct Rect _rect;
    class EnvironmentManager* _environmentManager = nullptr;
    WaterRenderer* _water = nullptr;
    Ground* _ground = nullptr;
    GameCameraController* _camera = nullptr;
    MeshRenderer* _depths = nullptr;
    SceneObject* _reefs = nullptr;
    Color _tint, _deepest; // the light of the hour; the water at the bottom
};

}
