// Plays one piece of music at a time. The new piece fades in while the old one fades out.
#pragma once

#include "common/sound_player.h"

namespace tidewake {

struct AudioClipSettings {
    explicit AudioClipSettings(std::string assetName) : AssetName(std::move(assetName)) {}

    std::string AssetName; // resource path
    float Volume = 1;      // multiplied by the master volume
    bool Loop = true;
    bool Fade = true;
};

class MusicManager : public Component {
public:
    static constexpr float CROSS_FADE_IN_DURATION = 2, CROSS_FADE_OUT_DURATION = 1; // seconds

    MusicManager& Setup(float volume);
    void SetVolume(float volume);

    void Play(const AudioClipSettings& clipSettings); // does nothing if this clip is already playing
    void Stop();

private:
    SoundPlayer* _soundPlayer = nullptr; // a component of the same object
    Weak<SoundSource> _audioSource;
    const SoundClip* _playingClip = nullptr;
    float _masterVolume = 1;
    float _currentSourceVolume = 1;
};

}
