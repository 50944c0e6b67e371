// Plays one sound at a time. It is silent until told to play, and falls silent with its object.
#pragma once

#include "engine/component.h"
#include "engine/sound/sound_mixer.h"

namespace tidewake {

class SoundSource : public Component {
public:
    void SetClip(const SoundClip* clip); // ends what it plays, unless that is the same one; none is silence
    void SetLoop(bool loop);
    float Volume() const { return _settings.Volume; }
    void SetVolume(float volume);
    void SetPitch(float pitch);

    void SetPosition(float seconds); // into the clip

    void Play(); // from the position set last, else from the start
    void Stop();
    bool IsPlaying() const;

protected:
    void OnSwitched(bool on) override;
    void OnDestroy() override { Stop(); }

private:
    void Apply();

    const SoundClip* _clip = nullptr;
    VoiceSettings _settings;
    float _start = 0;
    SoundMixer* _mixer = nullptr; // of the scene, which lives longer
    uint32_t _voice = 0;
};

}
