// Plays effects where things happen. Instances rest in a pool, one for each effect's name.
#pragma once

#include "common/collections.h"
#include "engine/component.h"
#include "engine/vector.h"

#include <map>

namespace tidewake {

class ParticleSystem;
struct FXTemplate;

class ParticlePrefab : public Component, public IPoolable<ParticlePrefab> {
public:
    // At rest, on the parent's layer. Who makes one without a pool plays and recycles it alone.
    static ParticlePrefab& Create(const FXTemplate& effect, SceneObject& parent);

    void Play();                                   // until its last particle is gone, unless it loops
    void Attach(SceneObject& target, Vec3 offset); // follows it; recycles itself when it goes
    void Recycle() override;                       // any number of times
    void OnInit(Pool<ParticlePrefab>& pool) override;
    ParticleSystem& Particle() const { return *_particle; }

protected:
    static constexpr int LATE_ORDER = 2;
    void OnLateUpdate() override;

private:
    Task EndCR();
    void Follow();

    SceneObject* _parent = nullptr; // where it rests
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

    // At a place in the owner's space. None when the same effect has just played on that spot.
    ParticlePrefab* PlayParticleFX(const FXTemplate& effect, Vec3 position);
    ParticlePrefab& AttachParticleFX(const FXTemplate& effect, SceneObject& target);

    static std::string PFXRateLimitKey(const std::string& assetName, Vec3 position);

private:
    ParticlePrefab& Take(const FXTemplate& effect);

    std::map<std::string, std::unique_ptr<GrowingPool<ParticlePrefab>>> _pools;
    std::map<std::string, uint64_t> _pfxRateLimitDict; // frames from which an effect may play again
    int _poolSize = 0;
};

}
