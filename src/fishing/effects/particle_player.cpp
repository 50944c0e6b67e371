#include "fishing/effects/particle_player.h"

#include "engine/motion/particle_system.h"
#include "engine/scene.h"
#include "fishing/effects/special_fx_bank.h"
#include "fishing/fish/fish_entity.h"

namespace tidewake {

ParticlePrefab& ParticlePrefab::Create(const FXTemplate& effect, SceneObject& parent) {
    SceneObject& object = parent.NewChild(effect.Name);
    auto& prefab = object.Add<ParticlePrefab>();
    prefab._parent = &parent;
    for (auto& layer : effect.Layers) {
        SceneObject& place = prefab._particle ? object.NewChild("Layer") : object;
        auto& system = place.Add<ParticleSystem>().Setup(layer);
        system.PlayOnStart = false;
        if (!prefab._particle) prefab._particle = &system;
    }
    object.SetActive(false);
    return prefab;
}

void ParticlePrefab::OnInit(Pool<ParticlePrefab>& pool) {
    _pool = &pool;
    _rests = false;
    Object().SetActive(true);
}

void ParticlePrefab::Play() {
    _rests = false;
    Object().SetActive(true);
    _particle->Play();
    _end.Stop();
    if (!_particle->Effect().Loop) Start(_end, EndCR());
}

Task ParticlePrefab::EndCR() {
    co_await Until{[this] { return !_particle->IsAlive(); }};
    Recycle();
}

void ParticlePrefab::Attach(SceneObject& target, Vec3 offset) {
    _target = target;
    _offset = offset;
    _follows = true;
    Follow();
}

void ParticlePrefab::Follow() {
    Vec3 at = _target->WorldPosition();
    Object().SetWorldPosition({at.X + _offset.X, at.Y + _offset.Y, at.Z + _offset.Z});
}

void ParticlePrefab::FitTo(const FishEntity& fish) {
    // The effects suit a fish that is LENGTH world units long. SMALLEST is the smallest scale.
    constexpr float LENGTH = 2, SMALLEST = 0.8f;
    Object().SetScale(std::max(SMALLEST, fish.DrawnLength() / LENGTH) / Object().Parent()->WorldScale().Y);
}

void ParticlePrefab::OnLateUpdate() {
    if (!_follows) return;
    if (_target.Live())
        Follow();
    else
        Recycle();
}

void ParticlePrefab::Recycle() {
    if (_rests) return;
    _rests = true;
    _follows = false;
    _end.Stop();
    _particle->Stop();
    _particle->Clear();
    Object().SetActive(false);
    if (Object().Parent() != _parent) Object().SetParent(*_parent);
    if (_pool) _pool->Recycle(*this);
}

ParticlePlayer& ParticlePlayer::Setup(int poolSize) {
    _poolSize = poolSize;
    return *this;
}

ParticlePrefab& ParticlePlayer::Take(const FXTemplate& effect) {
    auto& pool = _pools[effect.Name];
    if (!pool)
        pool = std::make_unique<GrowingPool<ParticlePrefab>>(
            _poolSize, [this, &effect] { return &ParticlePrefab::Create(effect, Object()); });
    return *pool->Get();
}

// Returns the same key for all positions in the same square of one world unit. PlayParticleFX uses the key to avoid
// playing an effect twice in the same place.
std::string ParticlePlayer::PFXRateLimitKey(const std::string& assetName, Vec3 position) {
    return assetName + std::to_string(int(std::ceil(position.X))) + std::to_string(int(std::ceil(position.Y)));
}

static float DepthOffset() { return 0.2f + Random::Global().Float(-0.1f, 0.1f); }

ParticlePrefab* ParticlePlayer::PlayParticleFX(const FXTemplate& effect, Vec3 position) {
    constexpr uint64_t FRAMES = 5;
    uint64_t& next = _pfxRateLimitDict[PFXRateLimitKey(effect.Name, position)];
    if (Scene().Time().Frame < next) return nullptr;
    next = Scene().Time().Frame + FRAMES;
    ParticlePrefab& played = Take(effect);
    played.Object().SetPosition({position.X, position.Y, position.Z + DepthOffset()});
    played.Play();
    return &played;
}

ParticlePrefab& ParticlePlayer::AttachParticleFX(const FXTemplate& effect, SceneObject& target) {
    ParticlePrefab& played = Take(effect);
    played.Attach(target, {0, 0, DepthOffset()});
    played.Play();
    return played;
}

}
