// Plays particle effects. Finished effects are reused: there is a pool for each effect's name.
#pragma once

#include "common/collections.h"
#include "engine/component.h"
#include "engine/vector.h"

#include <map>

namespace tidewake {

class FishEntity;
class ParticleSystem;
struct FXTemplate;

class ParticlePrefab : public Component, public IPoolable<ParticlePrefab> {
public:
    // Creates an effect on the parent's layer. The effect is inactive until Play is called.
    static ParticlePrefab& Create(const FXTemplate& effect, SceneObject& parent);

    void Play();                                   // ends when the last particle is gone, unless the effect loops
    void Attach(SceneObject& target, Vec3 offset); // follows the target, and is recycled when the target is destroyed
    void FitTo(const FishEntity& fish);            // scales the effect to the length of the fish
    void Recycle() override;                       // may be called more than once
    void OnInit(Pool<ParticlePrefab>& pool) override;
    ParticleSystem& Particle() const { return *_particle; }

protected:
    static constexpr int LATE_ORDER = 2;
    void OnLateUpdate() override;

private:
    Task EndCR();
    void Follow();

    SceneObject* _parent = nullptr; // the object to which the effect returns when it is recycled
    ParticleSystem* _particle = nullptr;
    Pool<ParticlePrefab>* _pool = nullptr;
    Weak<SceneObject> _target;
    Vec3 _offset;
    TaskHandle _end;
    bool _follows = false, _rests = true;
};

class ParticlePlayer : public Component {
public:
    ParticlePlayer& Setup(int poolSize = 16);

    // Plays an effect at a position relative to this object. Returns null if the same effect has just been played
    // there.
    ParticlePrefab* PlayParticleFX(const FXTemplate& effect, Vec3 position);
    ParticlePrefab& AttachParticleFX(const FXTemplate& effect, SceneObject& target);

    static std::string PFXRateLimitKey(const std::string& assetName, Vec3 position);

private:
    ParticlePrefab& Take(const FXTemplate& effect);

    std::map<std::string, std::unique_ptr<GrowingPool<ParticlePrefab>>> _pools;
    // The frame from which each effect may play again, by PFXRateLimitKey
    std::map<std::string, uint64_t> _pfxRateLimitDict;
    int _poolSize = 0;
};

}
