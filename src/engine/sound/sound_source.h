// Plays one sound at a time. It stops when its object is disabled or destroyed.
#pragma once

#include "engine/component.h"
#include "engine/sound/sound_mixer.h"

namespace tidewake {

class SoundSource : public Component {
public:
    void SetClip(const SoundClip* clip); // stops the current clip unless it is the same; may be null
    void SetLoop(bool loop);
    float Volume() const { return _settings.Volume; }
    void SetVolume(float volume);
    void SetPitch(float pitch);

    // If the clip is playing, jumps to this place in it. Otherwise the next Play starts there.
    void SetPosition(float seconds);

    void Play(); // from the position that was set, or from the start
    void Stop();
    bool IsPlaying() const;

protected:
    void OnEnabledChanged(bool on) override;
    void OnDestroy() override { Stop(); }

private:
    void Apply();

    const SoundClip* _clip = nullptr;
    VoiceSettings _settings;
    float _start = 0;
    SoundMixer* _mixer = nullptr; // the scene's mixer, which outlives this component
    uint32_t _voice = 0;
};

}
