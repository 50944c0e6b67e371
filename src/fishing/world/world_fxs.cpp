#include "fishing/world/world_fxs.h"

#include "app/boot/frame_rate_setup.h"
#include "engine/motion/particle_system.h"
#include "engine/scene.h"
#include "fishing/world/environment_manager.h"
#include "fishing/world/sea_order.h"

namespace tidewake {

namespace {

constexpr float COPY_WIDTH = 25; // world units that one copy of an effect covers
constexpr float GULL_LIFE = 25;  // seconds; no other particles live longer

// Rain that starts at the given height above the water
std::shared_ptr<const ParticleEffect> Rain(float rate, float slant, float speed, float height) {
    auto rain = std::make_shared<ParticleEffect>();
    rain->Loop = true;
    rain->Rate = rate;
    rain->Area = {COPY_WIDTH, 0.5f};
    rain->Life = Range((height - 2) / speed, (height - 0.5f) / speed);
    rain->Most = int(rate * rain->Life.Max) + 1;
    rain->Speed = Range(speed * 0.9f, speed * 1.1f);
    rain->Direction = -90 - slant;
    rain->Spread = 2;
    rain->Size = Range(1.8f, 2.8f);
    rain->Pictures = {"Particles/rain"};
    rain->Colors = {{0.85f, 0.94f, 1, 0.7f}, {0.92f, 0.98f, 1, 0.5f}};
    rain->FacesWay = true;
    rain->Rotation = 90; // the picture is drawn upright, but FacesWay needs it to point right
    return rain;
}

std::shared_ptr<const ParticleEffect> Endless(ParticleEffect effect) {
    effect.Loop = true;
    effect.Area.X = COPY_WIDTH;
    return std::make_shared<const ParticleEffect>(std::move(effect));
}

// The rings that raindrops make on the water
std::shared_ptr<const ParticleEffect> Rings(float rate) {
    return Endless({.Rate = rate,
                    .Area = {0, 0.15f},
                    .Life = {0.4f, 0.6f},
                    .Speed = 0,
                    .Size = {1, 2.2f},
                    .Pictures = {"Particles/ripple"},
                    .SizeOverLife = Curve{{0, 0.2f}, {1, 1}},
                    .AlphaOverLife = Curve{{0, 1}, {1, 0}}});
}

// Raindrops that splash on the water
std::shared_ptr<const ParticleEffect> Splashes(float rate) {
    return Endless({.Rate = rate,
                    .Area = {0, 0.1f},
                    .Life = {0.25f, 0.4f},
                    .Speed = 0,
                    .Size = {0.5f, 1.1f},
                    .Pictures = {"Particles/splat"},
                    .SizeOverLife = Curve{{0, 0.4f}, {0.4f, 1}, {1, 0.9f}},
                    .AlphaOverLife = Curve{{0, 1}, {0.6f, 0.8f}, {1, 0}}});
}

std::shared_ptr<const ParticleEffect> Gulls() {
    return Endless({.Rate = 0.15f,
                    .Area = {0, 3},
                    .Life = {GULL_LIFE * 0.6f, GULL_LIFE},
                    .Speed = {0.6f, 1.1f},
                    .Direction = 0,
                    .Spread = 8,
                    .Size = {0.7f, 1.2f},
                    .Pictures = {"Particles/birds"},
                    .AlphaOverLife = Curve{{0, 0}, {0.1f, 1}, {0.9f, 1}, {1, 0}}});
}

// Tiny creatures that light up in the dark water
std::shared_ptr<const ParticleEffect> Plankton() {
    return Endless({.Rate = 5,
                    .Area = {0, 9},
                    .Life = {4, 8},
                    .Speed = {0.05f, 0.2f},
                    .Size = {0.1f, 0.32f},
                    .Pictures = {"Particles/glow"},
                    .Colors = {{0.5f, 1, 0.95f, 1}, {0.6f, 0.85f, 1, 1}, {0.75f, 1, 0.7f, 1}},
                    .AlphaOverLife = Curve{{0, 0}, {0.3f, 1}, {0.5f, 0.4f}, {0.7f, 1}, {1, 0}},
                    .Additive = true});
}

// A distant flash of lightning, or its glare on the clouds
std::shared_ptr<const ParticleEffect> Lightning(const char* picture, float size, float alpha) {
    return Endless({.Duration = 9,
                    .Bursts = {{5, 1}},
                    .Area = {0, 1},
                    .Life = 0.4f,
                    .Speed = 0,
                    .Size = size,
                    .Pictures = {picture},
                    .Colors = {WHITE.WithAlpha(alpha)},
                    .AlphaOverLife = Curve{{0, 1}, {0.3f, 0.3f}, {0.5f, 0.9f}, {1, 0}}});
}

}

WorldFXs& WorldFXs::Setup(EnvironmentManager& environmentManager, Rect world) {
    _world = world;
    UpdateFXs(environmentManager.GetCurrentMeteoStatus());
    environmentManager.MeteoStatusChangedEvent.Join(*this, &WorldFXs::UpdateFXs);
    return *this;
}

void WorldFXs::UpdateFXs(MeteoStatus status) {
    for (auto& child : Object().Children())
        if (auto* old = child->Get<ParticleSystem>()) {
            old->Stop();
            old->After(Seconds(GULL_LIFE), [old] { old->Object().Destroy(); });
        }
    static const auto RINGS = Rings(30), MANY_RINGS = Rings(60), SPLASHES = Splashes(70), GULLS = Gulls(),
                      PLANKTON = Plankton(), BOLT = Lightning("Particles/bolt", 3.5f, 1),
                      GLARE = Lightning("Particles/glow", 26, 0.5f);
    float top = _world.Y + _world.Height;
    switch (status) {
    case MeteoStatus::Rain:
        Spread(Rain(60, 8, 17, top), top, SeaOrder::Rain);
        Spread(RINGS, -0.1f, SeaOrder::Rain);
        Spread(SPLASHES, 0.05f, SeaOrder::BeforeReefs);
        break;
    case MeteoStatus::Storm:
        Spread(Rain(90, 16, 23, top), top, SeaOrder::Rain);
        Spread(MANY_RINGS, -0.1f, SeaOrder::Rain);
        Spread(SPLASHES, 0.05f, SeaOrder::BeforeReefs);
        if (FrameRateSetup::IsLowPower()) break;
        Spread(GLARE, 6, SeaOrder::Lightning);
        Spread(BOLT, 6, SeaOrder::Lightning);
        break;
    case MeteoStatus::Dawn:
    case MeteoStatus::Day: Spread(GULLS, 7, SeaOrder::Gulls); break;
    case MeteoStatus::Dusk: break;
    case MeteoStatus::Night: Spread(PLANKTON, -5.5f, SeaOrder::BeforeReefs); break;
    }
}

void WorldFXs::Spread(const std::shared_ptr<const ParticleEffect>& effect, float y, float z) {
    for (float x = _world.X; x < _world.X + _world.Width; x += COPY_WIDTH) {
        SceneObject& copy = Object().NewChild("Copy");
        copy.SetPosition({x + COPY_WIDTH / 2, y, z});
        copy.Add<ParticleSystem>().Setup(effect);
    }
}

}
