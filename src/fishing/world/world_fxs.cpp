#include "fishing/world/world_fxs.h"

#include "engine/motion/particle_system.h"
#include "engine/scene.h"
#include "fishing/world/environment_manager.h"

namespace tidewake {

namespace {

constexpr float COPY_WIDTH = 25; // world units that one copy of an effect covers

std::shared_ptr<const ParticleEffect> Rain(float rate, float slant, float speed) {
    auto rain = std::make_shared<ParticleEffect>();
    rain->Loop = true;
    rain->Rate = rate;
    rain->Most = int(rate);
    rain->Area = {COPY_WIDTH, 0.5f};
    rain->Life = Range(14 / speed, 15.5f / speed); // from the top of the world down to the water
    rain->Speed = Range(speed * 0.9f, speed * 1.1f);
    rain->Direction = -90 - slant;
    rain->Spread = 2;
    rain->Size = Range(0.5f, 0.9f);
    rain->Pictures = {"Particles/rain"};
    rain->Colors = {{0.8f, 0.92f, 1, 0.55f}, {0.9f, 0.97f, 1, 0.4f}};
    rain->FacesWay = true;
    return rain;
}

}

WorldFXs& WorldFXs::Setup(EnvironmentManager& environmentManager, Rect world) {
    _world = world;
    Object().SetPosition({0, 0, 20});
    UpdateFXs(environmentManager.GetCurrentMeteoStatus());
    environmentManager.MeteoStatusChangedEvent.Join(*this, &WorldFXs::UpdateFXs);
    return *this;
}

void WorldFXs::UpdateFXs(MeteoStatus status) {
    for (auto& child : Object().Children())
        if (auto* old = child->Get<ParticleSystem>()) {
            old->Stop();
            old->After(Seconds(3), [old] { old->Object().Destroy(); });
        }
    if (status != MeteoStatus::Rain && status != MeteoStatus::Storm) return;
    static const auto rain = Rain(45, 4, 17), storm = Rain(90, 16, 23);
    for (float x = _world.X; x < _world.X + _world.Width; x += COPY_WIDTH) {
        SceneObject& copy = Object().NewChild("Rain");
        copy.SetPosition({x + COPY_WIDTH / 2, _world.Y + _world.Height});
        copy.Add<ParticleSystem>().Setup(status == MeteoStatus::Rain ? rain : storm);
    }
}

}
