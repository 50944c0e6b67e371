#include "engine/motion/particle_system.h"

#include "engine/random.h"
#include "engine/render/painter.h"
#include "engine/resources.h"
#include "engine/scene.h"

namespace tidewake {

namespace {

float Any(Range range) { return Random::Global().Float(range.Min, range.Max); }

template<class T> T AnyOf(const std::vector<T>& lots, T none) {
    return lots.empty() ? none : lots[size_t(Random::Global().Int(0, int(lots.size())))];
}

Vec2 Towards(float degrees) { return {std::cos(degrees * DEGREES), std::sin(degrees * DEGREES)}; }

}

ParticleSystem& ParticleSystem::Setup(std::shared_ptr<const ParticleEffect> effect) {
    _effect = std::move(effect);
    for (const std::string& path : _effect->Pictures) _pictures.push_back(Resources::GetPicture(path));
    static const auto COVERS = std::make_shared<Material>("Sprites/Default");
    static const auto ADDS = std::make_shared<Material>("Quillfen/SpriteAdditive");
    SetSharedMaterial(_effect->Additive ? ADDS : COVERS);
    return *this;
}

template<class Visit> void ParticleSystem::ForAll(Visit visit) const {
    Object().ForEachBelow<ParticleSystem>([&](ParticleSystem& system) {
        if (system._effect) visit(system);
    });
}

void ParticleSystem::Play() {
    ForAll([](ParticleSystem& system) {
        system._emits = true;
        system._time = system._owed = 0;
        system._nextBurst = 0;
        system.Step(0); // emits the first burst immediately
    });
}

void ParticleSystem::Stop() {
    ForAll([](ParticleSystem& system) { system._emits = false; });
}

void ParticleSystem::Clear() {
    ForAll([](ParticleSystem& system) { system._particles.clear(); });
}

bool ParticleSystem::IsAlive() const {
    bool alive = false;
    ForAll([&](const ParticleSystem& system) { alive |= system._emits || !system._particles.empty(); });
    return alive;
}

void ParticleSystem::OnStart() {
    if (PlayOnStart && _effect && !IsAlive()) Play();
}

void ParticleSystem::OnUpdate() { Step(Scene().Time().Step); }

void ParticleSystem::OnEnabledChanged(bool on) {
    if (on) return OnStart();
    _emits = false;
    _particles.clear();
}

void ParticleSystem::Step(float seconds) {
    if (!_emits && _particles.empty()) return;
    Move(seconds);
    if (!_emits) return;
    _time += seconds;
    auto burst = [&] {
        for (auto& bursts = _effect->Bursts; _nextBurst < bursts.size() && bursts[_nextBurst].Time <= _time;
             ++_nextBurst)
            Emit(bursts[_nextBurst].Count);
    };
    burst();
    _owed += _effect->Rate * seconds;
    int whole = int(_owed);
    _owed -= float(whole);
    Emit(whole);
    if (_time < _effect->Duration) return;
    _emits = _effect->Loop && _effect->Duration > 0;
    if (!_emits) return;
    _time = std::fmod(_time, _effect->Duration);
    _nextBurst = 0;
    burst();
}

void ParticleSystem::Move(float seconds) {
    for (Particle& particle : _particles) {
        particle.Age += seconds;
        particle.Velocity = (particle.Velocity + _effect->Pull * seconds) / (1 + seconds * _effect->Drag);
        particle.Position += particle.Velocity * seconds;
        particle.Rotation += particle.Spin * seconds;
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.Age >= particle.Life; });
}

void ParticleSystem::Emit(int count) {
    const ParticleEffect& effect = *_effect;
    count = std::min(count, effect.Most - int(_particles.size()));
    for (int i = 0; i < count; ++i) {
        Vec2 place{Any({-0.5f, 0.5f}) * effect.Area.X, Any({-0.5f, 0.5f}) * effect.Area.Y};
        Vec2 velocity = Towards(effect.Direction + Any({-0.5f, 0.5f}) * effect.Spread) * Any(effect.Speed);
        float size = Any(effect.Size);
        if (effect.StaysBehind) {
            velocity = (Object().ToWorld(place + velocity) - Object().ToWorld(place)).XY();
            place = Object().ToWorld(place).XY();
            size *= Object().WorldScale().Y;
        }
        _particles.push_back({place, velocity, 0, Any(effect.Life), size, Any(effect.Rotation), Any(effect.Spin),
                              AnyOf(effect.Colors, WHITE), AnyOf(_pictures, static_cast<const Picture*>(nullptr))});
    }
}

void ParticleSystem::Draw(Painter& painter) const {
    const WorldMatrix world = _effect->StaysBehind ? WorldMatrix{} : Object().World();
    for (const Particle& particle : _particles) {
        float life = particle.Age / particle.Life;
        Color color = _effect->TurnsInto ? Lerp(particle.Color, *_effect->TurnsInto, life) : particle.Color;
        color.A *= _effect->AlphaOverLife.At(life) * Alpha();
        float height = particle.Size * _effect->SizeOverLife.At(life);
        if (_effect->Shape) {
            WorldMatrix placed = world.Of({{particle.Position, 0}, particle.Rotation, {height, height, 1}});
            painter.Add(*SharedMaterial(), nullptr, placed, *_effect->Shape, color);
            continue;
        }
        Vec2 size = particle.Sprite ? particle.Sprite->Size() : Vec2{1, 1};
        float rotation = particle.Rotation + (_effect->FacesWay ? particle.Velocity.Angle() : 0);
        Vec2 right = Towards(rotation) * (height / 2), up{-right.Y, right.X};
        right *= size.Y > 0 ? size.X / size.Y : 1;
        auto corner = [&](Vec2 offset) { return world.Apply(particle.Position + offset); };
        std::array<Vec2, 4> corners{corner(-right - up), corner(right - up), corner(right + up), corner(up - right)};
        if (const Picture* picture = particle.Sprite)
            painter.AddQuad(*SharedMaterial(), picture->Texture(), corners, picture->UvMin(), picture->UvMax(), color);
        else
            painter.AddQuad(*SharedMaterial(), nullptr, corners, {}, {1, 1}, color);
    }
}

}
