// The game's camera. It follows its target smoothly and stays within the world's limits.
#pragma once

#include "engine/render/camera.h"

namespace tidewake {

class SystemContext;

// Render layers. A camera draws the layers whose bits are set in its LayerMask.
struct GameLayer {
    static constexpr int Gameplay = 0, Fish = 8, Indicator = 9, FishTracker = 12;
};

class GameCameraController : public Component {
public:
    static constexpr int CameraDepthGame = -1;
    static constexpr uint32_t GameCameraCullingMask =
        1u << GameLayer::Gameplay | 1u << GameLayer::Fish | 1u << GameLayer::Indicator | 1u << GameLayer::FishTracker;
    // Half the height of the view in world units, on a wide and on a tall screen
    static constexpr float CameraOrthographicSizeHorizontal = 8, CameraOrthographicSizeVertical = 15;
    // How far the target can move away before the camera follows, in world units
    static constexpr float CameraMarginX = 0.5f, CameraMarginY = 2;
    // How fast the camera follows: world units per second for each world unit of distance
    static constexpr float CameraSmoothX = 4, CameraSmoothY = 3;

    // The viewport is this client's part of the screen. The zone is the area that the camera may show, relative to this
    // component's parent. If systemContext is null, the camera doesn't adapt to a new screen size.
    GameCameraController& Setup(SystemContext* systemContext, Rect viewport, Rect zone);

    // The camera moves to the target's position plus the offset. Without a target, it moves to the offset itself.
    void SetTarget(SceneObject* target) { _target = target; }
    void SetOffset(Vec3 offset) { _offset = offset; }
    void SetPosition(float camx, float camy); // moves there, or as near as the world's limits allow
    Vec3 GetPosition() const { return Object().Position(); }

    // World units
    float HalfHeight() const { return _camera->HalfHeight; }
    float Height() const { return 2 * HalfHeight(); }
    float HalfWidth() const { return HalfHeight() * AspectRatio(); }
    float Width() const { return Height() * AspectRatio(); }
    float AspectRatio() const { return _camera->Aspect(); }
    float MinX() const { return GetPosition().X - HalfWidth(); }
    float MaxX() const { return GetPosition().X + HalfWidth(); }
    float MinY() const { return GetPosition().Y - HalfHeight(); }
    float MaxY() const { return GetPosition().Y + HalfHeight(); }
    bool IsInCameraLimits(Vec3 position) const;
    bool IsMouseInCameraLimits(Vec2 mousePosition) const; // pixels

    class Camera& Camera() const { return *_camera; }
    void RefreshCameraSize();

protected:
    static constexpr int LATE_ORDER = 1;
    void OnLateUpdate() override;

private:
    class Camera* _camera = nullptr;
    Rect _viewport, _zone;
    Weak<SceneObject> _target;
    Vec3 _offset;
};

}
