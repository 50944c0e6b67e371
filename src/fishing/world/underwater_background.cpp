#include "fishing/world/underwater_background.h"

#include "app/session/game_camera_controller.h"
#include "common/drawing_facts.h"
#include "common/mathfx.h"
#include "engine/motion/particle_system.h"
#include "engine/random.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "fishing/world/night_light.h"
#include "fishing/world/parallax.h"
#include "fishing/world/sea_order.h"
#include "fishing/world/sky.h"
#include "fishing/world/world.h"

namespace tidewake {

namespace {

constexpr float FLOOR_Y = -11;

SpriteRenderer& AddPicture(SceneObject& parent, const std::string& path, Vec3 place) {
    SceneObject& object = parent.NewChild("Far");
    object.SetPosition(place);
    return object.Add<SpriteRenderer>().Setup(Resources::GetPicture(path));
}

}

UnderwaterBackground& UnderwaterBackground::Setup(const std::string& skin, GameCameraController& camera, Rect world) {
    _camera = &camera;
    std::string pictures = "World/" + skin + "/", deepest;
    AddWater(pictures, world);
    AddReefs(pictures, camera, world);
    AddLight(world);
    AddBubbles(world);
    AddJellyfish(camera, world);
    if (JsonNode facts = DrawingFacts::Of("worlds", skin.c_str())) facts.Member("water").Read(deepest);
    _deepest = deepest.empty() ? BLACK : ColorUtil::Parse(deepest);
    return *this;
}

void UnderwaterBackground::AddWater(const std::string& pictures, Rect world) {
    constexpr float TOP = -1;
    _water = &AddPicture(Object(), pictures + "depths", {world.X + world.Width / 2, TOP, SeaOrder::Water});
    _water->Object().SetScale(Vec3{(world.Width + 2 * World::MARGIN) / _water->Sprite()->Size().X, 1, 1});
}

void UnderwaterBackground::AddReefs(const std::string& pictures, const GameCameraController& camera, Rect world) {
    _reefs = &Object().NewChild("Reefs");
    for (int i = 0; i < 2; ++i)
        if (const Picture* reef = Resources::FindPicture(pictures + "reef" + std::to_string(i)))
            BackgroundLayer::Create(
                *_reefs, camera, world.Width,
                {0, FLOOR_Y - 0.5f + 0.5f * float(i), i ? SeaOrder::Reef : SeaOrder::FarReef}, 1,
                [reef](SceneObject& tile) { tile.Add<SpriteRenderer>().Setup(reef); }, reef->Size().X);

    SceneObject& between = _reefs->NewChild("Between");
    between.SetPosition({0, 0, SeaOrder::FarLife});
    Random random{uint64_t(world.Width)};
    constexpr float SHOALS = 9, WRECKS = 37; // world units from one to the next
    // The layer lags behind the camera, so the camera never sees beyond these ends of the layer.
    float end = world.Width * 0.2f + camera.Height();
    for (float x = -end; x < end; x += SHOALS)
        AddPicture(between, pictures + "shoal", {x, random.Float(-7.5f, -3.5f)}).Object().Add<FarShoal>();
    for (float x = 11 - WRECKS; x < end; x += WRECKS) AddPicture(between, pictures + "hulk", {x, FLOOR_Y + 1.3f, 0.5f});
    between.Add<Parallax>().Setup(camera.Object());
}

void UnderwaterBackground::AddLight(Rect world) {
    Random random{uint64_t(world.Width)};
    for (float x = world.X; x < world.X + world.Width; x += random.Float(2.2f, 4.2f)) {
        auto& beam = NewChild<LightBeam>(Object());
        beam.Object().SetPosition({x, -0.2f, SeaOrder::LightBeams});
        beam.Object().SetScale(Vec3{random.Float(0.7f, 1.7f), random.Float(0.85f, 1.25f), 1});
        _beams.push_back(&beam.Setup(random));
    }
}

void UnderwaterBackground::AddBubbles(Rect world) {
    constexpr float COPY_WIDTH = 25;
    static const auto BUBBLES = [] {
        auto bubbles = std::make_shared<ParticleEffect>();
        bubbles->Loop = true;
        bubbles->Rate = 0.7f;
        bubbles->Most = 12;
        bubbles->Area = {COPY_WIDTH, 1};
        bubbles->Life = Range(7, 10);
        bubbles->Speed = Range(0.7f, 0.95f); // the fastest bubble with the longest life just reaches the surface
        bubbles->Spread = 8;
        bubbles->Size = Range(0.12f, 0.3f);
        bubbles->Pictures = {"Particles/bubble"};
        bubbles->Colors = {WHITE.WithAlpha(0.7f)};
        return bubbles;
    }();
    for (float x = world.X; x < world.X + world.Width; x += COPY_WIDTH) {
        SceneObject& copy = Object().NewChild("Bubbles");
        copy.SetPosition({x + COPY_WIDTH / 2, FLOOR_Y + 1, SeaOrder::BeforeReefs});
        copy.Add<ParticleSystem>().Setup(BUBBLES);
    }
}

void UnderwaterBackground::AddJellyfish(const GameCameraController& camera, Rect world) {
    SceneObject& layer = Object().NewChild("Jellyfish");
    layer.SetPosition({0, 0, SeaOrder::Jellyfish});
    Random& random = Random::Global();
    float end = world.Width * 0.3f + camera.Height() / 2;
    for (float x = -end; x < end; x += random.Float(3.5f, 7)) {
        auto& jellyfish = NewChild<Jellyfish>(layer);
        jellyfish.Object().SetPosition({x, random.Float(-8.5f, -3.5f)});
        _jellyfish.push_back(&jellyfish.Setup(random));
    }
    layer.Add<Parallax>().Setup(camera.Object());
}

void UnderwaterBackground::SetTint(Color tint) {
    for (Jellyfish* jellyfish : _jellyfish) jellyfish->SetTint(tint);
    _water->SetTint(tint);
    SetTintBelow(*_reefs, tint);
    for (LightBeam* beam : _beams) beam->SetTint(tint);
    _camera->Camera().Background = _deepest * tint;
}

LightBeam& LightBeam::Setup(Random& random) {
    _period = random.Float(6, 10);
    _phase = random.Float(0, 2 * PI);
    constexpr float DEEP = -11, BRIGHT = 0.26f, RIM = 0.03f;
    auto& beam = Object().Add<MeshRenderer>();
    beam.SetSharedMaterial(std::make_shared<Material>("Sprites/Default"));
    for (auto [top, bottom, alpha] : {std::array{-0.8f, -4.4f, 0.f},
                                      {-0.8f + RIM, -4.4f + RIM, BRIGHT},
                                      {0.8f - RIM, -1.55f - RIM, BRIGHT},
                                      {0.8f, -1.55f, 0.f}}) {
        beam.Plain.Vertices.push_back({{top, 0}, {}, WHITE.WithAlpha(alpha)});
        beam.Plain.Vertices.push_back({{bottom, DEEP}, {}, WHITE.WithAlpha(0)});
    }
    for (size_t side : {0, 2, 4})
        for (size_t corner : {0, 2, 1, 2, 3, 1}) beam.Plain.Indices.push_back(uint16_t(side + corner));
    return *this;
}

void LightBeam::OnUpdate() {
    float breath = 0.7f + 0.3f * float(std::sin(Scene().Time().Game * 2 * PI / _period + _phase));
    Object().Get<MeshRenderer>()->SharedMaterial()->SetTint(
        _tint.WithAlpha(breath * (_tint.R + _tint.G + _tint.B) / 3));
}

void LightBeam::SetTint(Color tint) {
    _tint = tint;
    auto& renderer = *Object().Get<MeshRenderer>();
    renderer.SetAlpha(1 - NightLight::DarknessOf(tint));
    renderer.SetVisible(renderer.Alpha() > 0);
}

Jellyfish& Jellyfish::Setup(Random& random) {
    _home = Object().Position();
    _size = random.Float(0.75f, 1.4f);
    _phase = random.Float(0, 2 * PI);
    Object().Add<SpriteRenderer>().Setup(
        Resources::GetPicture("Environment/jellyfish" + std::to_string(random.Int(0, 2))));
    return *this;
}

void Jellyfish::SetTint(Color tint) {
    auto& renderer = *Object().Get<SpriteRenderer>();
    renderer.SetAlpha(NightLight::DarknessOf(tint));
    renderer.SetVisible(renderer.Alpha() > 0);
}

void Jellyfish::OnUpdate() {
    constexpr double PULSE = 3.2, ROUND = 31; // seconds from one stroke to the next, and to rise and sink
    if (!Object().Get<SpriteRenderer>()->WasDrawn()) return;
    double time = Scene().Time().Game, turn = time * 2 * PI / ROUND + double(_phase);
    float stroke = float(std::sin(time * 2 * PI / PULSE + double(_phase)));
    Object().SetPosition(_home + Vec3{0.5f * float(std::sin(0.7 * turn)), float(std::sin(turn)) + 0.06f * stroke, 0});
    Object().SetScale(Vec3{_size * (1 + 0.08f * stroke), _size * (1 - 0.06f * stroke), 1});
}

void FarShoal::OnStart() { _home = Object().Position(); }

void FarShoal::OnUpdate() {
    constexpr double PERIOD = 60; // seconds in which the shoal swims to both sides and back
    // WAY is how far the shoal swims to each side, and BOB how far it moves up and down, in world units. The higher
    // AGILITY is, the faster the shoal turns round.
    constexpr float WAY = 5, BOB = 0.15f, AGILITY = 10;
    double turn = Scene().Time().Game * 2 * PI / PERIOD + _home.X;
    Object().SetPosition(_home + Vec3{WAY * float(std::sin(turn)), BOB * float(std::sin(turn * 11)), 0});
    float facing = std::clamp(AGILITY * float(std::cos(turn)), -1.f, 1.f); // the picture faces right
    Object().SetScale(Vec3{facing, 1, 1});
}

}
