// A short text that rises from a place in the sea and fades.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class GameCameraController;
class TextMesh;

class InGameIndicator : public Component {
public:
    InGameIndicator& Setup(const GameCameraController& camera, Vec3 worldPosition, std::string text);

protected:
    static constexpr int LATE_ORDER = 2; // after the camera has moved
    void OnLateUpdate() override;

private:
    const GameCameraController* _camera = nullptr;
    TextMesh* _mesh = nullptr;
};

}
