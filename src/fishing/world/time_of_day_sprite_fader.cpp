#include "fishing/world/time_of_day_sprite_fader.h"

#include "common/enum_util.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "fishing/world/environment_manager.h"

namespace tidewake {

const Picture* TimeOfDaySpriteFader::PictureFor(const std::string& pictures, MeteoStatus status) {
    return Resources::FindPicture(pictures + std::string(EnumUtil::Name(status)));
}

TimeOfDaySpriteFader& TimeOfDaySpriteFader::Setup(EnvironmentManager& environmentManager, std::string pictures) {
    _environmentManager = &environmentManager;
    _pictures = std::move(pictures);
    _renderer = Object().Get<SpriteRenderer>();
    if (!_renderer) _renderer = &Object().Add<SpriteRenderer>();
    _renderer->Setup(PictureFor(_pictures, environmentManager.GetCurrentMeteoStatus()));
    SceneObject& fader = Object().NewChild("Fader");
    fader.SetPosition({0, 0, -0.001f});
    _fader = &fader.Add<SpriteRenderer>().Setup(nullptr);
    environmentManager.MeteoStatusChangedEvent.Join(*this, &TimeOfDaySpriteFader::OnMeteoStatusChanged);
    return *this;
}

void TimeOfDaySpriteFader::OnMeteoStatusChanged(MeteoStatus status) {
    _pending = PictureFor(_pictures, status);
    if (!_fading) Start(_fading, FadeCR());
}

Task TimeOfDaySpriteFader::FadeCR() {
    while (_pending) {
        const Picture* next = *std::exchange(_pending, std::nullopt);
        if (next == _renderer->Sprite()) continue;
        _fader->SetSprite(next);
        // A new picture with the same size and place covers the old one as it fades in. Otherwise, the old one must
        // fade out.
        const Picture* old = _renderer->Sprite();
        bool covers = next && old && next->Corner() == old->Corner() && next->Size() == old->Size();
        float seconds = _environmentManager->FadeSeconds();
        for (float time = 0; time < seconds; time += Scene().Time().Step) {
            float share = time / seconds;
            _fader->SetTint(WHITE.WithAlpha(share));
            if (!covers) _renderer->SetTint(WHITE.WithAlpha(1 - share));
            co_await NextFrame();
        }
        const Picture* past = std::exchange(_past, _renderer->Sprite());
        _renderer->SetSprite(next);
        _renderer->SetTint(WHITE);
        _fader->SetSprite(nullptr);
        // UnloadIdle unloads only pictures that haven't been drawn for some seconds. The picture that was just replaced
        // isn't idle yet, so unload the one before it.
        if (past) past->Page->UnloadIdle();
    }
}

}
