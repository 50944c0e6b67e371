#include "hud/in_game_indicator.h"

#include "app/session/game_camera_controller.h"
#include "engine/motion/tween.h"
#include "engine/text/text_mesh.h"
#include "ui/orvel_settings.h"

namespace tidewake {

InGameIndicator& InGameIndicator::Setup(const GameCameraController& camera, Vec3 worldPosition, std::string text) {
    constexpr float RISE = 2.5f, SECONDS = 1.5f;
    Object().SetLayerBelow(int(OrvelSettings::UILayer::Indicator));
    Object().SetWorldPosition(worldPosition);
    Object().SetScale(0.5f);
    _camera = &camera;
    _mesh = &Object().Add<TextMesh>();
    _mesh->Change([](TextSettings& settings) {
        settings.AutoSize = false;
        settings.Size = 14;
        settings.Box = {12, 4};
    });
    _mesh->SetText(std::move(text));
    Vec3 end = Object().Position() + Vec3{0, RISE, 0};
    Tweens::Sequence(*this)
        .Append(Tweens::Move(Object(), SECONDS, end).Ease(Ease::OutSine))
        .Join(Tweens::Scale(Object(), SECONDS, 1).Ease(Ease::OutBack))
        .Append(Tweens::Between(*this, 0.25f, 1.f, 0.f, [this](float alpha) { _mesh->SetAlpha(alpha); }))
        .Call([this] { Object().Destroy(); });
    return *this;
}

// Keeps the whole text on the screen while the text grows and the camera moves: between the HUD's buttons, below the
// activity's panel and above the players' pictures.
void InGameIndicator::OnLateUpdate() {
    constexpr float BUTTONS = 2.6f;              // width of the buttons at each side of the screen, in world units
    constexpr float PANEL = 0.26f, TRAY = 0.14f; // heights, as shares of the screen's height
    Vec3 at = Object().WorldPosition();
    Vec2 half = _mesh->WorldBounds().Size() / 2;
    float middle = _camera->Object().WorldPosition().X;
    float reach = std::max(0.f, _camera->HalfWidth() - BUTTONS - half.X);
    at.X = std::clamp(at.X, middle - reach, middle + reach);
    at.Y = std::clamp(at.Y, _camera->MinY() + TRAY * _camera->Height() + half.Y,
                      _camera->MaxY() - PANEL * _camera->Height() - half.Y);
    Object().SetWorldPosition(at);
}

}
