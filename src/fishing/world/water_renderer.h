// The surface of the sea: a row of points that move up and down, pass splashes on to their neighbours, and carry the
// boats.
#pragma once

#include "engine/component.h"
#include "engine/event.h"
#include "engine/vector.h"

namespace tidewake {

class EntityMessage;
class GameCameraController;
class MeshRenderer;
struct EntityEvents;

class WaterRenderer : public Component {
public:
    // Draws the pictures "water" and "veil". The parameter pictures is their folder, such as "World/WorldTropical/".
    // The zone is the area of the world.
    WaterRenderer& Setup(const GameCameraController& camera, EntityEvents& entityEvents, const std::string& pictures,
                         Rect zone);

    void Splash(Vec3 position, Vec3 velocity); // ignored outside the camera's view
    float GetHeight(float x) const { return _positions[GetClosest(x)]; }
    float LeftEdgeX() const { return _zone.X; }
    float RightEdgeX() const { return _zone.X + _zone.Width; }
    void SetTint(Color tint);

protected:
    static constexpr int LATE_ORDER = 2;
    void OnFixedUpdate() override;
    void OnLateUpdate() override;

private:
    static constexpr size_t POINTS = 400;
    using Row = std::array<float, POINTS>;

    size_t GetClosest(float x) const;
    MeshRenderer& AddSurface(const char* name, float z, const std::string& picture);
    void OnEntityMessage(const EntityMessage& message);

    const GameCameraController* _camera = nullptr;
    Rect _zone;
    Row _positions{}, _velocities{}; // height of each point, and its change per fixed step
    std::vector<MeshRenderer*> _surfaces;
};

}
