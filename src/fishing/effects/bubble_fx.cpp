#include "fishing/effects/bubble_fx.h"

#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"

namespace tidewake {

static constexpr float SURFACE = -0.2f; // height at which bubbles burst

void BubbleFX::Create(BubbleFXManager& manager, Vec3 position, int n) {
    if (position.Y >= SURFACE) return; // the hook or fish is out of the water
    for (int i = 0; i < n; ++i) {
        Random& random = Random::Global();
        manager.Get().Simulate(
            {position.X + random.Float(-0.1f, 0.1f), position.Y + random.Float(-0.1f, 0.1f), position.Z});
    }
}

void BubbleFX::Setup() {
    constexpr float DRAWN = 2; // the scales below were chosen for a picture twice as large as this one
    Random& random = Random::Global();
    float size = float(random.Int(0, 5)) / 4;
    _timeOffset = random.Float(0, 1);
    _speed = Lerp(3, 1.5f, size);
    _amplitude = Lerp(0.02f, 0.05f, size);
    _frequency = Lerp(4, 2, size);
    Object().SetScale(Lerp(0.08f, 0.12f, size) * DRAWN);
    Object().SetPosition({0, 0, 0.01f * size});
    _sprite = &Object().Add<SpriteRenderer>().Setup(Resources::GetPicture("Particles/bubble"));
    Object().SetActive(false);
}

void BubbleFX::OnInit(Pool<BubbleFX>& pool) {
    _pool = &pool;
    Object().SetActive(true);
}

void BubbleFX::Simulate(Vec3 position) {
    Object().SetPosition({position.X, position.Y, Object().Position().Z});
    _velocity = {Random::Global().Float(-1, 1), Random::Global().Float(-1, 1)};
    _time = Scene().Time().Game + _timeOffset;
    _sprite->SetAlpha(_alpha = 0);
}

void BubbleFX::OnUpdate() {
    // Bubbles fade in slowly, up to the opacity MOST, so that they don't hide the face of the fish they come from.
    constexpr float MOST = 0.75f, SECONDS = 0.5f;
    float step = Scene().Time().Step;
    if (step <= 0) return;
    _time += step;
    if (_alpha < MOST) _sprite->SetAlpha(_alpha = std::min(MOST, _alpha + MOST * step / SECONDS));
    auto sway = float(std::sin(_time * 2 * PI * _frequency)) * _amplitude * 0.3f;
    Vec3 at = Object().Position();
    at.X += sway + step * _velocity.X;
    at.Y += step * (_speed + _velocity.Y);
    Object().SetPosition(at);
    _velocity -= _velocity * std::min(step, 1.f);
    if (at.Y >= SURFACE) Recycle();
}

void BubbleFX::Recycle() {
    Object().SetActive(false);
    _pool->Recycle(*this);
}

BubbleFXManager& BubbleFXManager::Setup() {
    _pool = std::make_unique<GrowingPool<BubbleFX>>(100, [this] {
        auto& bubble = NewChild<BubbleFX>(*this);
        bubble.Setup();
        return &bubble;
    });
    return *this;
}

}
