// Moves an object with the camera: the further away the object is, the less it moves on the screen. Objects that are
// nearer than the boats move more than the boats do.
#pragma once

#include "engine/component.h"
#include "engine/scene_object.h"

namespace tidewake {

class Parallax : public Component {
public:
    Parallax& Setup(SceneObject& target);
    // When the camera moves, the object moves pace times as far on the screen as the boats do.
    Parallax& SetPace(float pace);
    void SetPosition(Vec3 position); // x is relative to the target, which is the camera
    void AddOffsetX(float offsetX) { _offsetX += offsetX; }

protected:
    static constexpr int LATE_ORDER = 2;
    void OnLateUpdate() override;

private:
    Weak<SceneObject> _target;
    float _lastTargetX = 0, _offsetX = 0;
    float _parallaxFactor = 0; // see SetPace
};

}
