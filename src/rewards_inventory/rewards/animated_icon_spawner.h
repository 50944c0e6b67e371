// Icons that burst out of where something was won and fly into the counter of the HUD that counts it.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

// One flight; each of its icons takes what stands here when it leaves.
struct AnimatedIconSpawnInfo {
    Vec3 StartPos, EndPos;                              // world
    std::vector<std::function<void()>> OnEndPosReached; // once for each icon that arrives
    float StartScale = 1, EndScale = 1;
    float VelocityMin = -10, VelocityMax = 10; // of both directions at the start
    float PullForce = 150;                     // towards the end; near it also the speed
};

class AnimatedIconSpawner : public Component {
public:
    // More than the amount's square root would not be seen. Answers how many left: who gets 0 hears of no arrival.
    int Trigger(const std::string& path, int amount, const AnimatedIconSpawnInfo& spawnInfo);
    void Animate(SceneObject& icon, const AnimatedIconSpawnInfo& spawnInfo); // takes it over, and destroys it there
};

// Falls, is pulled to its target after a moment, and ends there. All of it runs on real time, so that it falls no
// further on a slow phone, whose game time lags behind.
class AnimatedIconMover : public Component {
public:
    AnimatedIconMover& Setup(Vec2 startVelocity, const AnimatedIconSpawnInfo& spawnInfo);

protected:
    void OnUpdate() override;

private:
    Task WaitCR();

    AnimatedIconSpawnInfo _info;
    Vec2 _velocity;
    bool _isPulled = false;
    float _initialDistance = 0;
};

}
