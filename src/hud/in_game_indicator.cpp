#include "hud/in_game_indicator.h"

#include "engine/motion/tween.h"
#include "engine/text/text_mesh.h"
#include "ui/orvel_settings.h"

namespace tidewake {

InGameIndicator& InGameIndicator::Setup(Vec3 worldPosition, std::string text) {
    constexpr float SECONDS = 1.5f;
    Object().SetLayerBelow(int(OrvelSettings::UILayer::Indicator));
    Object().SetWorldPosition(worldPosition);
    Object().SetScale(0.5f);
    auto& mesh = Object().Add<TextMesh>();
    mesh.Change([](TextSettings& settings) {
        settings.AutoSize = false;
        settings.Size = 14;
        settings.Box = {12, 4};
    });
    mesh.SetText(std::move(text));
    Vec3 end = Object().Position() + Vec3{0, RISE, 0};
    Tweens::Sequence(*this)
        .Append(Tweens::Move(Object(), SECONDS, end).Ease(Ease::OutSine))
        .Join(Tweens::Scale(Object(), SECONDS, 1).Ease(Ease::OutBack))
        .Append(Tweens::Between(*this, 0.25f, 1.f, 0.f, [&mesh](float alpha) { mesh.SetAlpha(alpha); }))
        .Call([this] { Object().Destroy(); });
    return *this;
}

}
