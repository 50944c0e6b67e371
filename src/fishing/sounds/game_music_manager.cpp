#include "fishing/sounds/game_music_manager.h"

#include "app/session/game_context.h"
#include "app/shell/user_context.h"
#include "common/enum_util.h"
#include "common/music_manager.h"
#include "engine/scene.h"
#include "fishing/world/environment_manager.h"
#include "fishing/world/world.h"
#include "hud/menu/game_menu_events.h"

namespace tidewake {

GameMusicManager& GameMusicManager::Setup(GameContext& gameContext, SystemEvents& systemEvents,
                                          GameMenuEvents& menuEvents) {
    systemEvents.MusicVolumeChangedEvent.Join(*this, [this](float volume) { _manager->SetVolume(volume); });
    systemEvents.UserContextChangedEvent.Join(
        *this, [this](UserContext& user) { _manager->SetVolume(user.OptionsManager().MusicVolume()); });
    _manager = &Object().Add<MusicManager>().Setup(1);
    _manager->SetVolume(gameContext.UserContext()->OptionsManager().MusicVolume());

    EnvironmentManager& environment = gameContext.World().EnvironmentManager();
    environment.MeteoStatusChangedEvent.Join(*this, &GameMusicManager::PlayAmbiantMusic);
    menuEvents.LevelUpEvent.Join(*this, [this] { PlayJingle("Jingles/LevelUp"); });
    menuEvents.ActivityResultCompletedEvent.Join(*this, [this](Vec3) { PlayJingle("Jingles/ActivityCompleted"); });
    PlayAmbiantMusic(environment.GetCurrentMeteoStatus());
    return *this;
}

void GameMusicManager::PlayAmbiantMusic(MeteoStatus status) {
    _lastEnvironmentSkinSelected = status;
    std::string path = "Ambiant/" + std::string(EnumUtil::Name(status));
    if (!SoundClip::Exists(path)) path = "Ambiant/Water";
    AudioClipSettings settings(path);
    settings.Volume = 0.1f;
    _manager->Play(settings);
}

void GameMusicManager::PlayJingle(const char* clipPath) {
    // Stop the last jingle first. Otherwise, MusicManager would ignore a second call for the same jingle.
    if (_seaReturns) {
        _seaReturns.Stop();
        _manager->Stop();
    }
    AudioClipSettings settings(clipPath);
    settings.Volume = 0.4f;
    settings.Loop = settings.Fade = false;
    _manager->Play(settings);
    const SoundClip* clip = SoundClip::Exists(clipPath) ? SoundClip::Load(clipPath) : nullptr;
    if (clip && clip->TakeLength() > 0)
        After(_seaReturns, Seconds(clip->TakeLength()), [this] { PlayAmbiantMusic(_lastEnvironmentSkinSelected); });
}

void GameMusicManager::Stop() { _manager->Stop(); }

}
