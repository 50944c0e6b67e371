// Icons that burst out where the player receives something, and then fly to the matching counter in the HUD.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

// Settings for a group of flying icons. Each icon keeps its own copy.
struct AnimatedIconSpawnInfo {
    Vec3 StartPos, EndPos;                              // world coordinates
    std::vector<std::function<void()>> OnEndPosReached; // all are called for each icon that arrives
    float StartScale = 1, EndScale = 1;
    float VelocityMin = -10, VelocityMax = 10; // range of the random start velocity, for both axes
    float PullForce = 150;                     // used as the acceleration towards EndPos and as the maximum speed
};

class AnimatedIconSpawner : public Component {
public:
    // Creates several icons: about as many as the square root of the amount. Returns the number of icons. If it is 0,
    // OnEndPosReached is never called.
    int Trigger(const std::string& path, int amount, const AnimatedIconSpawnInfo& spawnInfo);
    void Animate(SceneObject& icon, const AnimatedIconSpawnInfo& spawnInfo); // destroys the icon when it has arrived
};

// Moves one icon: it falls for a moment, is then pulled to its target, and is destroyed there. The fall is timed in
// real time. If it ended after some game time, which runs slower on very slow phones, icons would fall further there.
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
