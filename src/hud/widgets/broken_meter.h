// The pieces of a full tension meter, which bursts when this player's fishing line breaks. They are in the sea, behind
// the text that explains the break.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class GameCameraController;
class MeshRenderer;

class BrokenMeter : public Component {
public:
    static BrokenMeter& Create(SceneObject& parent, const GameCameraController& camera, Vec2 position, Vec2 size,
                               float scale);

protected:
    static constexpr int LATE_ORDER = 2; // after the camera has moved
    void OnLateUpdate() override;

private:
    void AddPiece(int piece, float rim, Color color, Vec2 offset, float rotation);

    const GameCameraController* _camera = nullptr;
    MeshRenderer* _pieces = nullptr;
    Vec2 _position;
    Vec2 _size; // before it is scaled
    float _scale = 1;
    double _start = 0; // game time
};

}
