// Air bubbles that rise to just under the surface. Large ones are slower and sway wider.
#pragma once

#include "common/collections.h"
#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class BubbleFXManager;
class SpriteRenderer;

class BubbleFX : public Component, public IPoolable<BubbleFX> {
public:
    static void Create(BubbleFXManager& manager, Vec3 position, int n);
    void Setup();
    void Simulate(Vec3 position);
    void Recycle() override;
    void OnInit(Pool<BubbleFX>& pool) override;

protected:
    void OnUpdate() override;

private:
    Pool<BubbleFX>* _pool = nullptr;
    float _speed = 0, _amplitude = 0, _frequency = 0;
    double _timeOffset = 0, _time = 0;
    float _alpha = 0;
    SpriteRenderer* _sprite = nullptr;
    Vec2 _velocity; // random drift, which fades
};

class BubbleFXManager : public Component {
public:
    BubbleFXManager& Setup();
    BubbleFX& Get() { return *_pool->Get(); }

private:
    std::unique_ptr<GrowingPool<BubbleFX>> _pool;
};

}
