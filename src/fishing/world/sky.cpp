#include "fishing/world/sky.h"

#include "app/boot/frame_rate_setup.h"
#include "app/session/game_camera_controller.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene.h"
#include "fishing/world/environment_manager.h"
#include "fishing/world/parallax.h"
#include "fishing/world/sea_order.h"
#include "fishing/world/time_of_day_sprite_fader.h"
#include "fishing/world/world.h"

namespace tidewake {

namespace {
constexpr float CLOUD_HALF_WIDTH = 3;
constexpr int CLOUD_KINDS = 3;
}

Sky& Sky::Setup(const std::string& skin, const GameCameraController& camera, EnvironmentManager& environmentManager,
                Rect world, int randomSeed) {
    std::string pictures = "World/" + skin + "/";
    constexpr float BELOW = 0.5f; // how far the sky continues below the water line, because waves have troughs
    float top = world.Y + world.Height;

    SceneObject& sky = Object().NewChild("SkyBoxRenderer");
    sky.SetPosition({0, (top - BELOW) / 2, SeaOrder::Sky});
    if (const Picture* picture = TimeOfDaySpriteFader::PictureFor(pictures + "sky", MeteoStatus::Day))
        sky.SetScale(Vec3{(world.Width + 2 * World::MARGIN) / picture->Size().X, (top + BELOW) / picture->Size().Y, 1});
    sky.Add<TimeOfDaySpriteFader>().Setup(environmentManager, pictures + "sky");

    constexpr float DISC = -5.2f; // x of sun and moon from the right edge, next to the HUD's panels
    for (auto [name, side, place] :
         {std::tuple<const char*, float, Vec3>{"stars", -1, {4, 6.3f, SeaOrder::Sky - 0.02f}},
          {"stars", 1, {-4, 6.6f, SeaOrder::Sky - 0.02f}},
          {"disc", 1, {DISC, 5.4f, SeaOrder::Sky - 0.04f}}}) {
        SceneObject& light = Object().NewChild(name);
        light.SetScale({side, 1, 1}); // mirrored on one side, so that the stars don't look the same on both
        // Some seas have their own picture. The others share a common one.
        bool isOwn = TimeOfDaySpriteFader::PictureFor(pictures + name, MeteoStatus::Night);
        std::string path = (isOwn ? pictures : "Environment/") + name;
        light.Add<TimeOfDaySpriteFader>().Setup(environmentManager, path);
        light.Add<HeavenlyLight>().Setup(camera, side, place);
        // The moon shines through clouds. Otherwise, a gap between two clouds would show only a scrap of the moon.
        if (!TimeOfDaySpriteFader::PictureFor(path + "Shine", MeteoStatus::Night)) continue;
        constexpr float BEFORE_CLOUDS = -3;
        SceneObject& shine = light.NewChild("Shine");
        shine.SetPosition({0, 0, BEFORE_CLOUDS});
        shine.Add<TimeOfDaySpriteFader>().Setup(environmentManager, path + "Shine");
    }

    auto& glitter = NewChild<Glitter>(*this).Setup(environmentManager);
    glitter.Object().Add<HeavenlyLight>().Setup(camera, 1, {DISC, -0.2f, SeaOrder::BeforeReefs});
    SceneObject& gleam = Object().NewChild("Gleam");
    gleam.Add<TimeOfDaySpriteFader>().Setup(environmentManager, "Environment/gleam");
    gleam.Add<HeavenlyLight>().Setup(camera, 1, {DISC, -0.1f, SeaOrder::BeforeReefs + 0.1f});

    _random.emplace(uint64_t(randomSeed));
    AddClouds(camera, environmentManager, world);

    constexpr float SHORE_SCALE = 2;
    constexpr int LANDMARKS = 3; // each tile of the near shore shows one of them, in turn
    auto addLand = [&](SceneObject& object, const std::string& land) {
        object.Add<TimeOfDaySpriteFader>().Setup(environmentManager, land);
        if (!TimeOfDaySpriteFader::PictureFor(land + "Lamps", MeteoStatus::Night)) return;
        SceneObject& lamps = object.NewChild("Lamps");
        lamps.SetPosition({0, 0, -0.01f});
        lamps.Add<TimeOfDaySpriteFader>().Setup(environmentManager, land + "Lamps");
    };
    for (int i = 0; i < 2; ++i) {
        std::string shore = pictures + "shore" + std::to_string(i);
        const Picture* picture = TimeOfDaySpriteFader::PictureFor(shore, MeteoStatus::Day);
        if (!picture) continue;
        int tiles = 0;
        auto addPicture = [&](SceneObject& tile) {
            addLand(tile, shore);
            if (i) return;
            SceneObject& landmark = tile.NewChild("Landmark");
            landmark.SetPosition({0, 0, -0.5f}); // so that the next tile doesn't cover it
            addLand(landmark, pictures + "landmark" + std::to_string(tiles++ % LANDMARKS));
        };
        BackgroundLayer::Create(Object(), camera, world.Width, {0, 0, i ? SeaOrder::FarShore : SeaOrder::Shore},
                                SHORE_SCALE, addPicture, picture->Size().X);
    }
    return *this;
}

void HeavenlyLight::OnLateUpdate() {
    float from = _camera->Object().WorldPosition().X + _side * _camera->HalfWidth();
    Object().SetWorldPosition({from + _place.X, _place.Y, _place.Z});
}

Glitter& Glitter::Setup(EnvironmentManager& environmentManager) {
    constexpr int STROKES = 14;
    for (int i = 0; i < STROKES; ++i) {
        SceneObject& stroke = Object().NewChild("Stroke");
        stroke.SetPosition({0.35f * std::sin(2.4f * float(i)), -0.23f * float(i)});
        stroke.Add<TimeOfDaySpriteFader>().Setup(environmentManager, "Environment/glint");
        SetAlphaBelow(stroke, 1 - float(i) / STROKES);
    }
    return *this;
}

void Glitter::OnUpdate() {
    double time = Scene().Time().Game;
    float width = FrameRateSetup::IsLowPower() ? 0 : 1;
    for (size_t i = 0; i < Object().Children().size(); ++i, width *= 0.9f) {
        double phase = 1.9 * double(i);
        Object().Children()[i]->SetScale(Vec3{width * float(0.65 + 0.35 * std::sin(1.8 * time + phase * phase)), 1, 1});
    }
}

void Sky::AddClouds(const GameCameraController& camera, EnvironmentManager& environmentManager, Rect world) {
    int count = int(std::nearbyint(world.Width / float(_random->Int(10, 15))));
    for (int i = 0; i < count; ++i) NewChild<SkyParallax>(*this).Setup(camera, environmentManager, world, *_random, i);
}

SkyParallax& SkyParallax::Setup(const GameCameraController& camera, EnvironmentManager& environmentManager, Rect world,
                                Random& random, int index) {
    constexpr float SCALE = 2;
    _random = &random;
    _world = world;
    int kind = random.Int(0, CLOUD_KINDS);
    float x = random.Float(world.X, world.X + world.Width);
    _currentSpeed = random.Float(0.15f, 0.3f);
    float y = random.Float(3, 8);
    SceneObject& cloud = Object().NewChild("Cloud");
    cloud.SetPosition({x, y, SeaOrder::Sky - 0.1f * float(index + 1)});
    cloud.SetScale(SCALE);
    _parallax = &cloud.Add<Parallax>().Setup(camera.Object());
    _parallax->SetPosition(cloud.Position());
    cloud.Add<TimeOfDaySpriteFader>().Setup(environmentManager, "Environment/cloud" + std::to_string(kind));
    return *this;
}

void SkyParallax::OnLateUpdate() {
    _parallax->AddOffsetX(_currentSpeed * Scene().Time().Step);
    SceneObject& cloud = _parallax->Object();
    if (cloud.WorldPosition().X - CLOUD_HALF_WIDTH <= _world.X + _world.Width + Object().WorldPosition().X) return;
    _currentSpeed = _random->Float(0.15f, 0.3f);
    _parallax->SetPosition({_world.X - CLOUD_HALF_WIDTH, _random->Float(3, 8), cloud.Position().Z});
}

SceneObject& BackgroundLayer::Create(SceneObject& parent, const GameCameraController& camera, float worldWidth,
                                     Vec3 position, float scale, const std::function<void(SceneObject&)>& addPicture,
                                     float pictureWidth) {
    SceneObject& layer = parent.NewChild("ParallaxBackground");
    layer.SetPosition(position);
    layer.SetScale(scale);
    // The phone may be turned, so make the layer wide enough for both orientations.
    float seen = std::max(camera.Width(), camera.Height() / camera.AspectRatio());
    int tiles = int(std::ceil((seen + 0.4f * std::max(0.f, worldWidth - seen)) / (pictureWidth * scale))) + 1;
    for (int i = 0; i < tiles; ++i) {
        SceneObject& tile = layer.NewChild("Renderer" + std::to_string(i));
        tile.SetPosition({(float(i) - float(tiles - 1) / 2) * pictureWidth, 0});
        tile.SetScale(Vec3{i % 2 ? -1.f : 1.f, 1, 1});
        addPicture(tile);
    }
    layer.Add<Parallax>().Setup(camera.Object());
    return layer;
}

}
