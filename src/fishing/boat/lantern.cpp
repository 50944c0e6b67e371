#include "fishing/boat/lantern.h"

#include "app/boot/frame_rate_setup.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"

namespace tidewake {

Lantern& Lantern::Setup(const Camera& camera) {
    _camera = &camera;
    _phase = Object().WorldPosition().X;
    _lamp = &Object().Add<SpriteRenderer>().Setup(Resources::GetPicture("Boats/Game/lantern"));
    _light = &Object().NewChild("Light");
    static const auto ADDS_LIGHT = std::make_shared<Material>("Quillfen/SpriteAdditive");
    constexpr Vec3 AROUND{0, 0.3f, -0.001f}, ON_WATER{0, -0.9f, -0.001f};
    for (auto [place, size] : {std::pair<Vec3, Vec3>{AROUND, {6.5f, 6.5f, 1}}, {ON_WATER, {5, 1.9f, 1}}}) {
        SceneObject& glow = _light->NewChild("Glow");
        glow.SetPosition(place);
        glow.SetScale(size);
        glow.Add<SpriteRenderer>().Setup(Resources::GetPicture("Particles/glow")).SetSharedMaterial(ADDS_LIGHT);
    }
    OnUpdate();
    return *this;
}

void Lantern::OnUpdate() {
    // DUSK and NIGHT are brightness values of the camera's light. The lantern lights up below DUSK, and is brightest
    // below NIGHT.
    constexpr float DUSK = 0.87f, NIGHT = 0.8f;
    constexpr Color FLAME = {1, 0.52f, 0.14f, 0.8f};
    Color light = _camera->Light;
    float dark = std::clamp((DUSK - (light.R + light.G + light.B) / 3) / (DUSK - NIGHT), 0.f, 1.f);
    if (FrameRateSetup::IsLowPower()) dark = 0;
    double turn = Scene().Time().Game * 2 * PI + _phase;
    _lamp->SetTint(WHITE.WithAlpha(dark));
    _light->SetScale(0.95f + 0.03f * float(std::sin(1.3 * turn)) + 0.02f * float(std::sin(3.1 * turn)));
    SetTintBelow(*_light, FLAME.WithAlpha(FLAME.A * dark));
}

}
