#include "common/music_manager.h"

#include "engine/log.h"
#include "engine/scene_object.h"

namespace tidewake {

MusicManager& MusicManager::Setup(float volume) {
    _soundPlayer = &Object().Add<SoundPlayer>();
    SetVolume(volume);
    return *this;
}

void MusicManager::SetVolume(float volume) {
    _masterVolume = volume;
    _soundPlayer->RefreshVolume(volume);
    if (_audioSource) _audioSource->SetVolume(_currentSourceVolume * volume);
}

void MusicManager::Play(const AudioClipSettings& clipSettings) {
    const std::string& name = clipSettings.AssetName;
    const SoundClip* clip = SoundClip::Exists(name) ? SoundClip::Load(name) : nullptr;
    if (!clip) return LogWarning("Unable to load music : " + name);
    if (clip == _playingClip) return;
    Stop();

    _playingClip = clip;
    _currentSourceVolume = clipSettings.Volume;
    SoundSource& source = _soundPlayer->CreateAudioSource();
    _audioSource = source;
    if (clipSettings.Fade)
        _soundPlayer->FadeClip(source, clip, 0, clipSettings.Volume, CROSS_FADE_IN_DURATION);
    else
        _soundPlayer->PlayClip(source, clip, clipSettings.Volume);
    source.SetLoop(clipSettings.Loop);
}

void MusicManager::Stop() {
    _playingClip = nullptr;
    SoundSource* source = std::exchange(_audioSource, nullptr).Live();
    if (!source) return;
    auto destroy = [weak = Weak(source)] { SoundPlayer::DestroyAudioSource(weak.Live()); };
    if (_masterVolume > 0)
        _soundPlayer->FadeSource(source, source->Volume() / _masterVolume, 0, CROSS_FADE_OUT_DURATION, destroy);
    else
        destroy();
}

}
