#include "fishing/boat/lantern.h"

#include "app/boot/frame_rate_setup.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "fishing/world/night_light.h"

namespace tidewake {

Lantern& Lantern::Setup(const Camera& camera, const SceneObject& fisher) {
    _camera = &camera;
    _phase = Object().WorldPosition().X;
    _lamp = &Object().Add<SpriteRenderer>().Setup(Resources::GetPicture("Boats/Game/lantern"));
    _light = &Object().NewChild("Light");
    // The largest light is nearer to the fisher than to the lantern, so that the fisher stands out from dark hills.
    constexpr float CHEST = 0.9f; // world units above the deck
    Vec3 around{0.75f * (fisher.Position().X - Object().Position().X), CHEST, 0.5f};
    constexpr Vec3 ON_WATER{0, -1.2f, 0.5f}, ON_HULL{0, 0.1f, -0.001f};
    // Only one light adds to what lies behind it. The others cover it, because added light would turn white hulls and
    // pale land into white patches.
    static const auto ADDS_LIGHT = std::make_shared<Material>("Quillfen/SpriteAdditive");
    for (auto [place, size, alpha, adds] : {std::tuple<Vec3, Vec3, float, bool>{around, {6, 6, 1}, 0.65f, false},
                                            {around, {4.5f, 4.5f, 1}, 0.65f, true},
                                            {ON_WATER, {5.5f, 3, 1}, 0.6f, false},
                                            {ON_HULL, {4, 4, 1}, 0.5f, false}}) {
        SceneObject& glow = _light->NewChild("Glow");
        glow.SetPosition(place);
        glow.SetScale(size);
        auto& light = glow.Add<SpriteRenderer>().Setup(Resources::GetPicture("Particles/glow"));
        if (adds) light.SetSharedMaterial(ADDS_LIGHT);
        light.SetAlpha(alpha);
    }
    OnUpdate();
    return *this;
}

void Lantern::OnUpdate() {
    constexpr Color FLAME = {1, 0.66f, 0.24f, 0.8f};
    float dark = FrameRateSetup::IsLowPower() ? 0 : NightLight::DarknessOnBoats(_camera->Light);
    double turn = Scene().Time().Game * 2 * PI + _phase;
    _lamp->SetTint(WHITE.WithAlpha(dark));
    _light->SetScale(0.95f + 0.03f * float(std::sin(1.3 * turn)) + 0.02f * float(std::sin(3.1 * turn)));
    SetTintBelow(*_light, FLAME.WithAlpha(FLAME.A * dark));
}

}
