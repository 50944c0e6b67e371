// The surroundings of a game: sea, sky, floor and weather.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class UnderwaterBackground;
class EnvironmentManager;
class GameCameraController;
class Ground;
class WaterRenderer;
enum class MeteoStatus : uint8_t;
struct EntityEvents;
struct GameParameters;

class World : public Component {
public:
    // World units by which water and sky continue beyond the view and the ends of the sea, because a photo of a catch
    // may show more than the screen.
    static constexpr float MARGIN = 8;

    World& Setup(EntityEvents& entityEvents, const GameParameters& gameParameters, GameCameraController& camera);

    WaterRenderer& Water() const { return *_water; }
    class EnvironmentManager& EnvironmentManager() const { return *_environmentManager; }
    const struct Rect& Rect() const { return _rect; }
    bool IsPointInWorld(Vec2 point) const;
    float GetGroundY(float x) const; // height of the floor

private:
    void AddWalls();
    void SetTint(Color tint);
    void OnMeteoStatusChanged(MeteoStatus status);

    struct Rect _rect;
    class EnvironmentManager* _environmentManager = nullptr;
    WaterRenderer* _water = nullptr;
    Ground* _ground = nullptr;
    GameCameraController* _camera = nullptr;
    UnderwaterBackground* _background = nullptr;
    Color _tint; // colour of the current light
};

}
