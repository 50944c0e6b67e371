// Shows a particle effect. Play, Stop, Clear and IsAlive include the particle systems on all objects below this one.
#pragma once

#include "engine/motion/particle_effect.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"

namespace tidewake {

class ParticleSystem : public Renderer {
public:
    bool PlayOnStart = true; // also plays whenever the object is enabled again

    ParticleSystem& Setup(std::shared_ptr<const ParticleEffect> effect);
    const ParticleEffect& Effect() const { return *_effect; }

    void Play();          // starts from the beginning; existing particles stay
    void Stop();          // emits no new particles; existing particles live to their end
    void Clear();         // removes all particles
    void Emit(int count); // works even if stopped; leaves out the particle systems on objects below this one
    bool IsAlive() const; // true if there are particles, or more will come

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnEnabledChanged(bool on) override;
    void Draw(Painter& painter) const override;
    Bounds LocalBounds() const override { return {}; } // particles are ignored when an object is measured

private:
    struct Particle {
        Vec2 Position, Velocity; // in the object's space or, if Effect().StaysBehind is true, in the world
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
    float _time = 0; // seconds since the effect or its current loop began
    float _owed = 0; // fraction of the next particle that is already due
    size_t _nextBurst = 0;
};

}
