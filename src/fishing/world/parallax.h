// Follows the camera at a distance: the farther away it lies, the less it moves on the screen. What is nearer than the
// sea that is played in moves more.
#pragma once

#include "engine/component.h"
#include "engine/scene_object.h"

namespace tidewake {

class Parallax : public Component {
public:
    Parallax& Setup(SceneObject& target);
    Parallax& SetPace(float pace);   // on the screen, of that of boats and fish
    void SetPosition(Vec3 position); // x counts from the target
    void AddOffsetX(float offsetX) { _offsetX += offsetX; }

protected:
    static constexpr int LATE_ORDER = 2;
    void OnLateUpdate() override;

private:
    Weak<SceneObject> _target;
    float _lastTargetX = 0, _offsetX = 0;
    float _parallaxFactor = 0; // share of the camera's way by which it falls behind
};

}
