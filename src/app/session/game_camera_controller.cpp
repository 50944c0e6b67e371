#include "app/session/game_camera_controller.h"

#include "app/shell/system_context.h"
#include "app/shell/system_events.h"
#include "engine/render/screen.h"
#include "engine/scene.h"

namespace tidewake {

namespace {

// Like std::clamp, but also works if the lower limit is above the upper one, as in a world that is narrower than the
// view.
float Within(float value, float lowest, float highest) {
    if (value < lowest) return lowest;
    return value > highest ? highest : value;
}

float Follow(float from, float to, float margin, float share) {
    float way = to - from;
    if (std::abs(way) <= margin) return from;
    return Lerp(from, to - std::copysign(margin, way), std::clamp(share, 0.f, 1.f));
}

constexpr float CAMERA_Z = -100;

}

GameCameraController& GameCameraController::Setup(SystemContext* systemContext, Rect viewport, Rect zone) {
    _viewport = viewport;
    _zone = zone;
    _camera = &Object().Add<class Camera>();
    Object().SetPosition({0, 0, CAMERA_Z});
    _camera->Viewport = viewport;
    _camera->Depth = CameraDepthGame;
    _camera->LayerMask = GameCameraCullingMask;
    RefreshCameraSize();
    if (systemContext)
        systemContext->Events().ScreenSizeChangedEvent.Join(*this, &GameCameraController::RefreshCameraSize);
    return *this;
}

void GameCameraController::RefreshCameraSize() {
    bool isWide = _viewport.Height * float(Screen::Height) < _viewport.Width * float(Screen::Width);
    _camera->HalfHeight =
        std::min(isWide ? CameraOrthographicSizeHorizontal : CameraOrthographicSizeVertical, _zone.Height / 2);
}

void GameCameraController::OnLateUpdate() {
    Vec3 wanted = _offset;
    if (SceneObject* target = _target.Live()) wanted += target->WorldPosition() - Object().Parent()->WorldPosition();
    float step = Scene().Time().Step;
    Vec3 now = GetPosition();
    SetPosition(Follow(now.X, wanted.X, CameraMarginX, step * CameraSmoothX),
                Follow(now.Y, wanted.Y, CameraMarginY, step * CameraSmoothY));
}

void GameCameraController::SetPosition(float camx, float camy) {
    Object().SetPosition({Within(camx, _zone.X + HalfWidth(), _zone.X + _zone.Width - HalfWidth()),
                          Within(camy, _zone.Y + HalfHeight(), _zone.Y + _zone.Height - HalfHeight()), CAMERA_Z});
}

bool GameCameraController::IsInCameraLimits(Vec3 position) const {
    return MinX() <= position.X && position.X <= MaxX() && MinY() < position.Y && position.Y < MaxY();
}

bool GameCameraController::IsMouseInCameraLimits(Vec2 mousePosition) const {
    return IsInCameraLimits(_camera->ScreenToWorld(mousePosition) - Object().WorldPosition() + GetPosition());
}

}
