// All sounds of one owner: single ones on 16 sources in rotation, a master volume, and fades on real time.
#pragma once

#include "engine/sound/sound_source.h"

namespace tidewake {

// Volumes are given before the master volume.
class SoundPlayer : public Component {
public:
    // On the next source. A pitch of 0 draws one from 0.9 to 1.1.
    void PlayClip(const SoundClip* clip, float volume, float pitch);
    void PlayClipAtPitch(const SoundClip* clip, float volume, float pitch);
    void PlayClipAtPitch(std::span<const SoundClip* const> clips, float volume, float pitch); // one of them
    void PlayClipOffset(const SoundClip* clip, float volume, float offset); // begins so many seconds into the clip

    // On a given source, which keeps the pitch it had unless one is given.
    void PlayClip(SoundSource& source, const SoundClip* clip, float volume);
    void PlayClipAtPitch(SoundSource& source, const SoundClip* clip, float volume, float pitch);
    void PlayLoopingClip(SoundSource& source, const SoundClip* clip, float volume);

    // The clean-up is called when the fade is over, the source is gone, or something else begins on it.
    using CleanUp = std::function<void()>;
    SoundSource& FadeClip(const SoundClip* clip, float from, float to, float t, CleanUp cleanup = {});
    SoundSource& FadeClip(SoundSource& source, const SoundClip* clip, float from, float to, float t,
                          CleanUp cleanup = {});
    void FadeSource(SoundSource* source, float from, float to, float t, CleanUp cleanup = {});

    SoundSource& GetNextAudioSource(); // cuts off an old sound when the next four all play
    SoundSource& CreateAudioSource();  // for loops and music; belongs to the caller
    static void DestroyAudioSource(SoundSource* source);

    void RefreshVolume(float volume) { _masterVolume = volume; } // for later sounds and running fades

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
    size_t _poolIndex = 0; // the next one to try
    std::vector<Fade> _fades;
    uint32_t _lastFade = 0;
};

}
