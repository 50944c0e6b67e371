#include "fishing/effects/landing_net.h"

#include "app/session/game_camera_controller.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/hook/hook_entity.h"
#include "fishing/world/sea_order.h"

namespace tidewake {

LandingNet& LandingNet::Setup(const GameCameraController& camera) {
    _camera = &camera;
    auto add = [this](const char* picture, float z) {
        SceneObject& object = Object().NewChild(picture);
        object.SetPosition({0, 0, z});
        auto& sprite = object.Add<SpriteRenderer>().Setup(Resources::GetPicture(picture));
        sprite.IsLit = false;
        return &sprite;
    };
    _rays = add("Particles/rays", 0.01f);
    _rays->SetTint({1, 0.85f, 0.3f, 1});
    _net = add("Environment/landingNet", 0);
    SceneObject& ring = Object().NewChild("Ring");
    ring.SetPosition({0, 0, -0.01f});
    _ring = &ring.Add<MeshRenderer>();
    _ring->SetSharedMaterial(std::make_shared<Material>("Sprites/Default"));
    _ring->IsLit = false;
    Object().SetActive(false);
    return *this;
}

void LandingNet::Show(const BoatEntity* boat) {
    constexpr float NEWS = 1.8f; // seconds for which the exclamation mark and the numbers of a bite need the place
    constexpr float FADE = 0.3f; // seconds
    float step = Scene().Time().Step;
    _fightsFor = boat ? _fightsFor + step : 0;
    _strength = std::clamp(_strength + (_fightsFor > NEWS ? step : -step) / FADE, 0.f, 1.f);
    Object().SetActive(_strength > 0);
    for (Renderer* part : std::initializer_list<Renderer*>{_rays, _net, _ring}) part->SetAlpha(_strength);
    if (!boat) {
        _farthest = _nearness = 0;
        return;
    }
    Measure(*boat);
    if (_strength <= 0) return;
    Place(*boat);
    ShapeRing();
}

void LandingNet::Measure(const BoatEntity& boat) {
    constexpr float LEAST = 4;   // world units; a fish that bites nearer than this doesn't start from 0
    constexpr float FOLLOWS = 6; // the higher it is, the faster the ring follows the fish
    Vec2 tip = boat.GetRodTipPosition();
    float distance = std::max(0.f, (boat.Hook()->GetPosition() - tip).Length() - tip.Y);
    _farthest = std::max({_farthest, distance, LEAST});
    _nearness += (1 - distance / _farthest - _nearness) * std::min(1.f, FOLLOWS * Scene().Time().Step);
}

// Holds the net over the fisher's head. A wide screen has little space there, so the net moves down behind the fisher's
// back. If the boat is out of view, the net stays at the edge of the view.
void LandingNet::Place(const BoatEntity& boat) {
    constexpr float HEIGHT = 4.6f, RISES = 1.5f; // world units
    constexpr float SIDE = 1.6f, TOP = 2.3f;     // least distance from the edges of the view, in world units
    constexpr float BACK = 2.6f;                 // world units between the fisher and a net behind the fisher's back
    constexpr float ALMOST = 0.75f;              // nearness from which the net shakes and shines
    constexpr float SHAKE = 8;                   // degrees
    constexpr double SHAKES = 2.5;               // per second
    constexpr float RAYS = 6, TURN = 30;         // size in world units, and degrees per second
    float y = std::min(HEIGHT, _camera->MaxY() - TOP), aside = std::min(1.f, (HEIGHT - y) / 1.5f) * BACK;
    float x = boat.Position().X + (boat.GetRodTipPosition().X > boat.Position().X ? -aside : aside);
    Object().SetWorldPosition({std::clamp(x, _camera->MinX() + SIDE, _camera->MaxX() - SIDE),
                               y - RISES * (1 - _strength),
                               aside > 0 ? SeaOrder::FightLight - 0.1f : SeaOrder::Boats + 0.5f});
    float almost = std::clamp((_nearness - ALMOST) / (1 - ALMOST), 0.f, 1.f);
    double time = Scene().Time().Game;
    Object().SetRotation(SHAKE * almost * float(std::sin(2 * PI * std::fmod(SHAKES * time, 1))));
    _rays->Object().SetScale(RAYS * std::sqrt(almost));
    _rays->Object().SetRotation(float(std::fmod(TURN * time, 360)));
}

void LandingNet::ShapeRing() {
    constexpr int PARTS = 48;                     // of the closed ring
    constexpr float INNER = 1.055f, OUTER = 1.3f; // radius in world units, as in the picture of the net
    constexpr Color START{1, 0.62f, 0.1f, 1}, END{1, 0.93f, 0.25f, 1};
    Mesh& ring = _ring->Plain;
    ring.Clear();
    float nearness = std::clamp(_nearness, 0.f, 1.f);
    int parts = int(std::ceil(nearness * PARTS));
    for (int part = 0; part <= parts; ++part) {
        float share = std::min(nearness, float(part) / PARTS), angle = PI / 2 - 2 * PI * share;
        for (float radius : {INNER, OUTER})
            ring.Vertices.push_back({Vec2{std::cos(angle), std::sin(angle)} * radius, {}, Lerp(START, END, share)});
    }
    for (int part = 0; part < parts; ++part)
        for (int corner : {0, 1, 2, 1, 3, 2}) ring.Indices.push_back(uint16_t(2 * part + corner));
}

}
