// Plays the sounds of one component: short ones on 16 sources that take turns, loops on sources of their own. Fades run
// in real time.
#pragma once

#include "engine/sound/sound_source.h"

namespace tidewake {

// All volumes are multiplied by the master volume.
class SoundPlayer : public Component {
public:
    // These functions play on the next of the 16 shared sources. In PlayClip, a pitch of 0 means a random pitch from
    // 0.9 to 1.1.
    void PlayClip(const SoundClip* clip, float volume, float pitch);
    void PlayClipAtPitch(const SoundClip* clip, float volume, float pitch);
    void PlayClipAtPitch(std::span<const SoundClip* const> clips, float volume, float pitch); // plays a random clip
    void PlayClipOffset(const SoundClip* clip, float volume, float offset); // starts offset seconds into the clip

    // These play on the given source. Its pitch stays as it is, unless a new pitch is given.
    void PlayClip(SoundSource& source, const SoundClip* clip, float volume);
    void PlayClipAtPitch(SoundSource& source, const SoundClip* clip, float volume, float pitch);
    void PlayLoopingClip(SoundSource& source, const SoundClip* clip, float volume);

    // CleanUp is called when the fade ends, when the source is destroyed, or when another sound or fade begins on the
    // source.
    using CleanUp = std::function<void()>;
    SoundSource& FadeClip(const SoundClip* clip, float from, float to, float t, CleanUp cleanup = {});
    SoundSource& FadeClip(SoundSource& source, const SoundClip* clip, float from, float to, float t,
                          CleanUp cleanup = {});
    void FadeSource(SoundSource* source, float from, float to, float t, CleanUp cleanup = {});

    // Returns the next idle source of the pool. If the next four are all playing, returns the last of these.
    SoundSource& GetNextAudioSource();
    SoundSource& CreateAudioSource(); // for loops and music; belongs to the caller
    static void DestroyAudioSource(SoundSource* source);

    void RefreshVolume(float volume) { _masterVolume = volume; } // applies to later sounds and running fades

private:
    struct Fade {
        uint32_t Name;
        Weak<SoundSource> Source;
        CleanUp Done;
    };

    void EnsurePool();
    void Begin(SoundSource& source, const SoundClip* clip, float volume, bool loop, float offset = 0);
    Task FadeVolumeCR(uint32_t fade, float from, float to, float t);
    void EndFade(std::vector<Fade>::iterator fade);
    void EndFadeOf(const SoundSource& source);

    float _masterVolume = 1;
    std::array<Weak<SoundSource>, 16> _pool;
    size_t _poolIndex = 0; // the next source to try
    std::vector<Fade> _fades;
    uint32_t _lastFade = 0;
};

}
