#include "fishing/effects/fight_sky.h"

#include "app/session/game_camera_controller.h"
#include "engine/motion/particle_system.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "fishing/world/night_light.h"
#include "fishing/world/sea_order.h"
#include "fishing/world/sky.h"

namespace tidewake {

namespace {

struct SkyColors {
    Color Ground; // alpha: how much it covers the usual sky
    Color Ray;    // alpha: how bright the rays are
    Color Cloud;
};

constexpr int RARITIES = 4; // up to Rarity::Uncommon, rare, epic, legendary
constexpr SkyColors SKY_BY_DAY[RARITIES] = {
    {{0.06f, 0.36f, 0.7f, 0.6f}, {0.72f, 0.94f, 1, 0.5f}, {0.48f, 0.7f, 0.9f, 1}},
    {{0, 0.38f, 0.52f, 0.75f}, {0.6f, 1, 0.8f, 0.6f}, {0.3f, 0.64f, 0.7f, 1}},
    {{0.27f, 0.13f, 0.58f, 0.9f}, {0.84f, 0.6f, 1, 0.65f}, {0.5f, 0.4f, 0.84f, 1}},
    {{0.96f, 0.5f, 0.16f, 0.95f}, {1, 0.9f, 0.5f, 0.8f}, {1, 0.8f, 0.55f, 1}}};
constexpr SkyColors SKY_BY_NIGHT[RARITIES] = {
    {{0.03f, 0.12f, 0.4f, 0.6f}, {0.55f, 0.75f, 1, 0.5f}, {0.2f, 0.31f, 0.6f, 1}},
    {{0, 0.17f, 0.34f, 0.75f}, {0.4f, 0.95f, 0.8f, 0.5f}, {0.12f, 0.34f, 0.5f, 1}},
    {{0.12f, 0.05f, 0.4f, 0.9f}, {0.7f, 0.45f, 1, 0.5f}, {0.26f, 0.2f, 0.6f, 1}},
    {{0.16f, 0.09f, 0.36f, 0.9f}, {1, 0.76f, 0.58f, 0.6f}, {0.56f, 0.36f, 0.44f, 1}}};

SkyColors ColorsOf(Rarity rarity, const GameCameraController& camera) {
    int index = std::clamp(int(rarity) - int(Rarity::Uncommon), 0, RARITIES - 1);
    const SkyColors &day = SKY_BY_DAY[index], &night = SKY_BY_NIGHT[index];
    Color light = camera.Camera().Light; // the boats get only half of it, so it is applied twice
    float dark = NightLight::DarknessOnBoats(light);
    return {Lerp(day.Ground * light * light, night.Ground, dark), Lerp(day.Ray, night.Ray, dark),
            Lerp(day.Cloud * light * light, night.Cloud, dark)};
}

std::shared_ptr<const ParticleEffect> GoldDust() {
    return std::make_shared<const ParticleEffect>(ParticleEffect{.Loop = true,
                                                                 .Rate = 9,
                                                                 .Area = {17, 9},
                                                                 .Life = {0.9f, 1.8f},
                                                                 .Speed = {0.2f, 0.6f},
                                                                 .Size = {0.4f, 0.9f},
                                                                 .Spin = {-40, 40},
                                                                 .Pictures = {"Particles/sparkle"},
                                                                 .Colors = {{1, 0.97f, 0.8f, 0.9f}},
                                                                 .AlphaOverLife = Curve{{0, 0}, {0.4f, 1}, {1, 0}}});
}

}

FightSky& FightSky::Setup(const GameCameraController& camera, const Sky& sky) {
    _camera = &camera;
    _sky = &sky;
    Object().SetPosition({0, 0, SeaOrder::FightSky - SeaOrder::FightLight});
    SceneObject& light = Object().NewChild("Light");
    light.SetPosition({0, 0, SeaOrder::Sky - 0.01f - SeaOrder::FightSky});
    _light = &light.Add<MeshRenderer>();
    _light->SetSharedMaterial(std::make_shared<Material>("Sprites/Default"));
    auto add = [&](const char* picture) {
        auto& sprite = Object().NewChild(picture).Add<SpriteRenderer>().Setup(Resources::GetPicture(picture));
        return &sprite;
    };
    for (auto& row : _clouds)
        for (auto& tile : row) tile = add("Environment/cloudCover");
    for (auto& gull : _gulls) gull = add("Particles/birds");
    _lightning = add("Environment/lightning");
    _goldDust = &Object().NewChild("GoldDust").Add<ParticleSystem>().Setup(GoldDust());
    _goldDust->PlayOnStart = false;
    Object().SetActive(false);
    return *this;
}

void FightSky::Show(bool isFighting, float pull, float danger) {
    constexpr float FADE = 0.5f;                // seconds in which everything appears or vanishes
    constexpr float BUILD_UP = 0.5f;            // seconds in which the sky follows the pull of the fish
    constexpr float SCATTER = 0.8f, RETURN = 2; // seconds that the gulls need to fly away, and to come back
    constexpr float CALM = 0.5f, FAST = 2.2f;   // speed of the clouds, in world units per second
    constexpr float MARGIN = 2;                 // least distance from the sides of the view to the middle of the fan
    float step = Scene().Time().Step;
    _strength = std::clamp(_strength + (isFighting ? step : -step) / FADE, 0.f, 1.f);
    Object().SetActive(_strength > 0);
    if (_strength <= 0) {
        _pull = _scatter = 0;
        _startedAt = Scene().Time().Game;
        return;
    }
    _pull += std::clamp(pull - _pull, -step / BUILD_UP, step / BUILD_UP);
    // The boat may be out of view, because the camera follows the hook.
    _middle = std::clamp(_boatX, _camera->MinX() + MARGIN, _camera->MaxX() - MARGIN);
    _scatter = std::clamp(_scatter + (danger > 0 ? step / SCATTER : -step / RETURN), 0.f, 1.f);
    _drift += step * Lerp(CALM, FAST, _pull);
    ShapeLight();
    ShowLightning();
    MoveClouds();
    MoveGulls();
    bool glitters = isFighting && _rarity == Rarity::Legendary;
    if (std::exchange(_glitters, glitters) != glitters) glitters ? _goldDust->Play() : _goldDust->Stop();
    _goldDust->Object().SetPosition({_camera->GetPosition().X, 0.5f * _camera->HalfHeight(), -4});
    _goldDust->SetAlpha(_strength);
}

// Covers the sky with a fan of bright and dark rays around a point behind the boat. The fan turns slowly. It is opaque,
// because it then hides the usual sky, and so costs no extra time.
void FightSky::ShapeLight() {
    constexpr int RAYS = 9;       // bright ones in half a turn
    constexpr float SOFT = 0.14f; // share of a ray in which it turns into the next one
    constexpr double TURN = 70;   // seconds for half a turn
    constexpr struct {
        float Radius, Cover, Bright; // Cover and Bright multiply the alpha of SkyColors::Ground and SkyColors::Ray
    } RINGS[] = {{0, 0.3f, 1}, {3, 0.45f, 0.95f}, {7, 0.8f, 0.65f}, {12, 1, 0.4f}, {30, 1, 0.2f}};
    constexpr int ROW = int(std::size(RINGS));
    SkyColors colors = ColorsOf(_rarity, *_camera);
    float turn = float(std::fmod(Scene().Time().Game / TURN * RAYS, 1));
    float glow = Lerp(0.7f, 1, _pull);
    Mesh& fan = _light->Plain;
    fan.Clear();
    for (int i = -1; i <= RAYS; ++i)
        for (float share : {0.f, SOFT, 0.5f, 0.5f + SOFT}) {
            bool isBright = share == SOFT || share == 0.5f;
            float angle = (float(i) + share + turn) * PI / RAYS;
            Vec2 way{std::cos(angle), std::sin(angle)};
            for (auto& ring : RINGS) {
                Vec2 at = Vec2{_middle, 0} + way * ring.Radius;
                Color ground = Lerp(_sky->ColorAt(at.Y), colors.Ground.WithAlpha(1), colors.Ground.A * ring.Cover);
                float bright = isBright ? colors.Ray.A * ring.Bright * glow : 0;
                fan.Vertices.push_back({at, {}, Lerp(ground, colors.Ray.WithAlpha(1), bright).WithAlpha(1)});
            }
        }
    for (int column = 0; column + 1 < int(fan.Vertices.size()) / ROW; ++column)
        for (int k = 0; k + 1 < ROW; ++k)
            for (int corner : {0, 1, ROW, 1, ROW + 1, ROW}) fan.Indices.push_back(uint16_t(column * ROW + k + corner));
    _light->SetAlpha(_strength);
}

void FightSky::MoveClouds() {
    constexpr float HIDDEN = 4.5f; // how much higher the clouds are when the fight starts
    constexpr float SINK = 0.5f;   // how far they sink when the fish pulls
    Color near = Lerp(ColorsOf(_rarity, *_camera).Cloud, WHITE, 0.2f * _flash);
    float scale = std::sqrt(_camera->HalfHeight() / GameCameraController::CameraOrthographicSizeVertical);
    float gone = (1 - _strength) * (1 - _strength);
    for (int row = 0; row < ROWS; ++row) {
        bool isNear = row > 0;
        float size = scale * (isNear ? 1 : 1.25f), width = size * _clouds[row][0]->Sprite()->Size().X;
        float offset = std::fmod(_drift * (isNear ? 1 : 0.6f) + (isNear ? 0 : 3), width);
        float y = _camera->HalfHeight() + scale * (gone * HIDDEN - SINK * _pull + (isNear ? 0.4f : 0));
        Color color = isNear ? near : near * Color{0.84f, 0.84f, 0.92f, 1};
        float left = std::floor(_camera->MinX() / width) * width - width + offset;
        for (int i = 0; i < TILES; ++i) {
            SceneObject& tile = _clouds[row][i]->Object();
            tile.SetPosition({left + float(i) * width, y, -1 - float(row)});
            tile.SetScale(size);
            _clouds[row][i]->SetTint(color);
            _clouds[row][i]->SetAlpha(_strength);
        }
    }
}

void FightSky::MoveGulls() {
    constexpr double ROUND = 7; // seconds
    float scale = _camera->HalfHeight() / GameCameraController::CameraOrthographicSizeVertical;
    float night = NightLight::DarknessOnBoats(_camera->Camera().Light);
    for (int i = 0; i < GULLS; ++i) {
        double phase = double(i) * 2.4;
        float angle = float(std::fmod(Scene().Time().Game / ROUND * 2 * PI + phase, 2 * PI));
        float out = 1 + 0.16f * float(i) + 2.5f * _scatter * _scatter;
        Vec2 at{_middle + 3.2f * out * std::cos(angle), scale * (7.6f + out * std::sin(angle) + 0.5f * float(i % 3))};
        SceneObject& gull = _gulls[i]->Object();
        gull.SetPosition({at.X, at.Y, -3});
        float flap = 0.75f + 0.45f * float(std::sin(std::fmod(Scene().Time().Game * 7 + phase, 2 * PI)));
        float size = 1.15f - 0.3f * std::sin(angle);
        gull.SetScale(Vec3{size, size * flap, 1});
        _gulls[i]->SetAlpha(_strength * (1 - _scatter) * (1 - night));
    }
}

// Lightning strikes again and again, but only for epic fish.
void FightSky::ShowLightning() {
    constexpr double FIRST = 0.8, PERIOD = 2.7; // seconds
    constexpr float LENGTH = 0.5f;              // seconds
    double time = Scene().Time().Game - _startedAt - FIRST;
    auto count = int(std::floor(time / PERIOD));
    float age = float(time - count * PERIOD) / LENGTH;
    bool strikes = _rarity == Rarity::Epic && time > 0 && age < 1;
    _flash = strikes ? (1 - age) * (0.6f + 0.4f * std::cos(age * 4 * PI)) : 0;
    _lightning->SetVisible(strikes);
    if (!strikes) return;
    // The place as a share of the view's width. This step keeps each place far from the last one.
    float share = float(std::fmod(0.2 + 0.618 * count, 1));
    float scale = _camera->HalfHeight() / GameCameraController::CameraOrthographicSizeVertical;
    _lightning->Object().SetPosition({Lerp(_camera->MinX() + 1, _camera->MaxX() - 1, share), 11.5f * scale, -0.5f});
    _lightning->Object().SetScale(Vec3{count % 2 ? -scale : scale, scale, 1});
    _lightning->SetAlpha(_strength * std::min(1.f, 1.5f * _flash));
}

}
