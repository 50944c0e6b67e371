// A short text that rises from a place in the sea and fades.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class FishEntity;
class GameCameraController;
class TextMesh;

class InGameIndicator : public Component {
public:
    static constexpr float RISE = 2.5f; // world units

    InGameIndicator& Setup(const GameCameraController& camera, Vec3 worldPosition, std::string text);
    // Lets the fish push the text upwards, so that the text is always at least this far above the fish.
    void KeepAbove(const FishEntity& fish, float distance);

protected:
    static constexpr int LATE_ORDER = 2; // after the camera has moved
    void OnLateUpdate() override;

private:
    const GameCameraController* _camera = nullptr;
    TextMesh* _mesh = nullptr;
    Weak<const FishEntity> _fish;
    float _distance = 0;       // least distance above the fish, in world units
    float _lowest = -INFINITY; // the lowest Y at which the text is above the fish
};

}
