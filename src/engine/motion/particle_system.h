// Shows a particle effect. What is asked of a system holds for those on the objects below it too.
#pragma once

#include "engine/motion/particle_effect.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"

namespace tidewake {

class ParticleSystem : public Renderer {
public:
    bool PlayOnStart = true; // also whenever its object is switched on

    ParticleSystem& Setup(std::shared_ptr<const ParticleEffect> effect);
    const ParticleEffect& Effect() const { return *_effect; }

    void Play();          // from the start; what still flies stays
    void Stop();          // no new ones; the others live on
    void Clear();         // takes away what flies
    void Emit(int count); // at once, also when stopped; of this system alone
    bool IsAlive() const; // something flies or will still come

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnSwitched(bool on) override;
    void Draw(Painter& painter) const override;
    Bounds LocalBounds() const override { return {}; } // a swarm has no size to lay anything out by

private:
    struct Particle {
        Vec2 Position, Velocity; // in the object's space, or the world's when the effect stays behind
        float Age = 0, Life = 1;
        float Size, Rotation, Spin;
        struct Color Color;
        const Picture* Sprite;
    };

    template<class Visit> void ForAll(Visit visit) const;
    void Step(float seconds);
    void Move(float seconds);

    std::shared_ptr<const ParticleEffect> _effect;
    std::vector<const Picture*> _pictures;
    std::vector<Particle> _particles;
    bool _emits = false;
    float _time = 0; // since the start or the last loop
    float _owed = 0; // parts of a particle that the rate has not yet made whole
    size_t _nextBurst = 0;
};

}
