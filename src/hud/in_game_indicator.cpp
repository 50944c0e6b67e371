#include "hud/in_game_indicator.h"

#include "app/session/game_camera_controller.h"
#include "engine/motion/tween.h"
#include "engine/text/text_mesh.h"
#include "fishing/fish/fish_entity.h"
#include "ui/orvel_settings.h"

namespace tidewake {

InGameIndicator& InGameIndicator::Setup(const GameCameraController& camera, Vec3 worldPosition, std::string text) {
    constexpr float SECONDS = 1.5f;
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

void InGameIndicator::KeepAbove(const FishEntity& fish, float distance) {
    _fish = fish;
    _distance = distance;
}

// Keeps the whole text on the screen, between the HUD's buttons and above the players' pictures, while the text grows
// and the camera moves.
void InGameIndicator::OnLateUpdate() {
    constexpr float BUTTONS = 2.6f; // width of the buttons at each side of the screen, in world units
    constexpr float TRAY = 0.14f;   // height of the players' pictures, as a share of the screen's height
    Vec3 at = Object().WorldPosition();
    if (_fish.Live() && _fish->IsInWater())
        _lowest = std::max(_lowest, _fish->DrawnMiddle().Y + _fish->DrawnHeight() / 2 + _distance);
    at.Y = std::max(at.Y, _lowest);
    Vec2 half = _mesh->WorldBounds().Size() / 2;
    float middle = _camera->GetPosition().X;
    float reach = std::max(0.f, _camera->HalfWidth() - BUTTONS - half.X);
    at.X = std::clamp(at.X, middle - reach, middle + reach);
    at.Y = std::max(at.Y, _camera->MinY() + 2 * TRAY * _camera->HalfHeight() + half.Y);
    Object().SetWorldPosition(at);
}

}
