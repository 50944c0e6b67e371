#include "fishing/world/water_renderer.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/entities/entity_messages.h"
#include "app/session/game_camera_controller.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/picture.h"
#include "engine/resources.h"
#include "fishing/world/sea_order.h"
#include "fishing/world/world.h"

namespace tidewake {

namespace {
constexpr float DEPTH = 1;         // world units from the calm surface to the lower edge of the drawn strip
constexpr float CREST = 0.3f;      // height of the strip's upper part, which shows the waves and is never stretched
constexpr float PATTERN_WIDTH = 3; // world units after which the picture repeats
constexpr float DRIFT = 0.12f;     // speed at which the picture moves sideways, in world units a second
}

WaterRenderer& WaterRenderer::Setup(const GameCameraController& camera, EntityEvents& entityEvents,
                                    const std::string& pictures, Rect zone) {
    _camera = &camera;
    _zone = zone;
    entityEvents.EntityMessageEvent.Join(*this, &WaterRenderer::OnEntityMessage);
    // One strip is behind boats and fish, and a translucent one is in front of them, so that hulls and lines dip into
    // the water.
    _surfaces = {&AddSurface("Behind", SeaOrder::SurfaceBehind, pictures + "water"),
                 &AddSurface("Before", SeaOrder::SurfaceBefore, pictures + "veil")};
    return *this;
}

MeshRenderer& WaterRenderer::AddSurface(const char* name, float z, const std::string& picture) {
    SceneObject& object = Object().NewChild(name);
    object.SetPosition({0, 0, z});
    auto& surface = object.Add<MeshRenderer>();
    auto material = std::make_shared<Material>("Sprites/Default");
    material->SetMainTexture(Resources::FindTexture(picture));
    surface.SetSharedMaterial(std::move(material));
    return surface;
}

void WaterRenderer::SetTint(Color tint) {
    for (MeshRenderer* surface : _surfaces) surface->SharedMaterial()->SetTint(tint);
}

size_t WaterRenderer::GetClosest(float x) const {
    return size_t(std::nearbyint(std::clamp((x - _zone.X) / _zone.Width, 0.f, 1.f) * (POINTS - 1)));
}

void WaterRenderer::Splash(Vec3 position, Vec3 velocity) {
    if (position.X > _camera->MinX() && position.X < _camera->MaxX())
        _velocities[GetClosest(position.X)] += 0.05f * velocity.Y;
}

void WaterRenderer::OnEntityMessage(const EntityMessage& message) {
    if (auto* splash = message.As<EMWaterSplash>()) Splash(splash->Position, splash->Velocity);
}

// Simulates the waves: each point is a spring that is moved by a slow swell and by its neighbours.
void WaterRenderer::OnFixedUpdate() {
    constexpr float BEYOND = 5; // world units beyond the edges of the view
    size_t left = GetClosest(_camera->MinX() - BEYOND), right = GetClosest(_camera->MaxX() + BEYOND);
    auto& y = _positions;
    auto& v = _velocities;
    y[left] = v[left] = y[right] = v[right] = 0;
    double phase = 0.3 * Scene().Time().Game;
    phase -= std::floor(phase);
    for (size_t k = left + 1; k < right; ++k) {
        float swell = 0.0008f * std::cos(2 * PI * (0.005f * float(k) + float(phase)));
        float a = std::clamp(swell - (0.01f * y[k] + 0.04f * v[k]), -0.5f, 0.5f);
        y[k] = std::clamp(y[k] + v[k], -4.f, 4.f);
        v[k] = std::clamp(v[k] + a, -2.f, 2.f);
    }
    constexpr float SPREAD = 0.05f;
    Row toLeft, toRight;
    for (int pass = 0; pass < 4; ++pass) {
        for (size_t j = left; j < right; ++j) {
            if (j >= 1) v[j - 1] += toLeft[j] = SPREAD * (y[j] - y[j - 1]);
            if (j + 1 < POINTS) v[j + 1] += toRight[j] = SPREAD * (y[j] - y[j + 1]);
        }
        for (size_t j = left; j < right; ++j) {
            if (j >= 1) y[j - 1] += toLeft[j];
            if (j + 1 < POINTS) y[j + 1] += toRight[j];
        }
    }
}

void WaterRenderer::OnLateUpdate() {
    auto drift = float(std::fmod(Scene().Time().Game * DRIFT / PATTERN_WIDTH, 1));
    size_t left = GetClosest(_camera->MinX() - 2), right = GetClosest(_camera->MaxX() + 2);
    for (MeshRenderer* surface : _surfaces) {
        Mesh& shape = surface->Shape;
        shape.Clear();
        for (size_t i = left; i <= right; ++i) {
            float x = _zone.X + _zone.Width * float(i) / (POINTS - 1);
            if (i == left) x -= World::MARGIN;
            if (i == right) x += World::MARGIN;
            float u = x / PATTERN_WIDTH - drift;
            // The texture repeats, so at v = 0 or 1 its first and last rows would mix. Stay just inside.
            shape.Vertices.push_back({{x, _positions[i]}, {u, 0.99f}, WHITE});
            shape.Vertices.push_back({{x, _positions[i] - CREST}, {u, 1 - CREST / DEPTH}, WHITE});
            shape.Vertices.push_back({{x, -DEPTH}, {u, 0.01f}, WHITE});
        }
        for (size_t i = 0; i < right - left; ++i)
            for (size_t row : {0, 1})
                for (size_t corner : {0, 3, 1, 3, 4, 1}) shape.Indices.push_back(uint16_t(3 * i + row + corner));
    }
}

}
