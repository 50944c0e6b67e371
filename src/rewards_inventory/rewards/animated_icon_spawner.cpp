#include "rewards_inventory/rewards/animated_icon_spawner.h"

#include "common/text_format.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "ui/orvel_settings.h"

namespace tidewake {

int AnimatedIconSpawner::Trigger(const std::string& path, int amount, const AnimatedIconSpawnInfo& spawnInfo) {
    constexpr int MOST = 500;
    constexpr float ICON_SIZE = 1.8f; // world units; the longer side of each picture is scaled to this
    const Picture* picture = Resources::FindPicture(path);
    if (!picture) {
        LogWarning("Unable to spawn " + path + ". Prefab not found");
        return 0;
    }
    int count = int(std::min<int64_t>(MOST, RoundToWhole(double(std::sqrt(float(std::max(0, amount)))))));
    for (int i = 0; i < count; ++i) {
        SceneObject& icon = Object().NewChild(path);
        SceneObject& drawn = NewChild<SpriteRenderer>(icon).Setup(picture).Object();
        Vec2 size = BoundsWithin(drawn).Size();
        if (float largest = std::max(size.X, size.Y); largest > 0) drawn.SetScale(ICON_SIZE / largest);
        Animate(icon, spawnInfo);
    }
    return count;
}

void AnimatedIconSpawner::Animate(SceneObject& icon, const AnimatedIconSpawnInfo& spawnInfo) {
    constexpr float IN_FRONT = 3;
    icon.SetParent(Object(), true);
    icon.SetLayerBelow(int(OrvelSettings::UILayer::GUI));
    icon.SetWorldPosition(spawnInfo.StartPos - Vec3{0, 0, IN_FRONT});
    icon.SetScale(spawnInfo.StartScale);
    auto draw = [&] { return Random::Global().Float(spawnInfo.VelocityMin, spawnInfo.VelocityMax); };
    float x = draw();
    icon.Add<AnimatedIconMover>().Setup({x, draw()}, spawnInfo);
}

AnimatedIconMover& AnimatedIconMover::Setup(Vec2 startVelocity, const AnimatedIconSpawnInfo& spawnInfo) {
    _velocity = startVelocity;
    _info = spawnInfo;
    Start(WaitCR());
    return *this;
}

Task AnimatedIconMover::WaitCR() {
    co_await RealSeconds(Random::Global().Float(0.1f, 0.3f));
    _isPulled = true;
    _initialDistance = (_info.EndPos.XY() - Object().WorldPosition().XY()).Length();
}

void AnimatedIconMover::OnUpdate() {
    constexpr float GRAVITY = -9.81f, NEAR = 10, ARRIVED = 1;
    float step = Scene().Time().SeenStep;
    if (_isPulled) {
        Vec2 way = _info.EndPos.XY() - Object().WorldPosition().XY();
        float distance = way.Length();
        Vec2 direction = way.Normalized();
        _velocity = _velocity + direction * (_info.PullForce * step);
        if (distance < NEAR || _velocity.Length() > _info.PullForce) _velocity = direction * _info.PullForce;
        float done = _initialDistance > 0 ? std::clamp(1 - distance / _initialDistance, 0.f, 1.f) : 1;
        Vec3 scale = Object().Scale();
        Object().SetScale(scale + (Vec3{1, 1, 1} * _info.EndScale - scale) * done);
        if (distance - _velocity.Length() * step <= ARRIVED) {
            Object().Destroy();
            for (auto& action : _info.OnEndPosReached) action();
            return;
        }
    }
    _velocity.Y += GRAVITY * step;
    Object().SetPosition(Object().Position() + Vec3{_velocity * step, 0});
}

}
