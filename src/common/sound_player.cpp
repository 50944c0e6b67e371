#include "common/sound_player.h"

#include "engine/random.h"
#include "engine/scene.h"

namespace tidewake {

// How many sources GetNextAudioSource checks for an idle one. If all of these are playing, it returns the last one.
constexpr int LOOKS = 4;

void SoundPlayer::PlayClip(const SoundClip* clip, float volume, float pitch) {
    PlayClipAtPitch(clip, volume, pitch == 0 ? Random::Global().Float(0.9f, 1.1f) : pitch);
}

void SoundPlayer::PlayClipAtPitch(const SoundClip* clip, float volume, float pitch) {
    PlayClipAtPitch(GetNextAudioSource(), clip, volume, pitch);
}

void SoundPlayer::PlayClipAtPitch(std::span<const SoundClip* const> clips, float volume, float pitch) {
    if (!clips.empty()) PlayClipAtPitch(clips[size_t(Random::Global().Int(0, int(clips.size())))], volume, pitch);
}

void SoundPlayer::PlayClipOffset(const SoundClip* clip, float volume, float offset) {
    Begin(GetNextAudioSource(), clip, volume, false, offset);
}

void SoundPlayer::PlayClip(SoundSource& source, const SoundClip* clip, float volume) {
    Begin(source, clip, volume, false);
}

void SoundPlayer::PlayClipAtPitch(SoundSource& source, const SoundClip* clip, float volume, float pitch) {
    source.Stop(); // otherwise the sound that is still playing would change its pitch
    source.SetPitch(pitch);
    PlayClip(source, clip, volume);
}

void SoundPlayer::PlayLoopingClip(SoundSource& source, const SoundClip* clip, float volume) {
    Begin(source, clip, volume, true);
}

void SoundPlayer::Begin(SoundSource& source, const SoundClip* clip, float volume, bool loop, float offset) {
    EndFadeOf(source);
    source.Stop();
    source.SetClip(clip);
    source.SetLoop(loop);
    source.SetVolume(_masterVolume * volume);
    source.SetPosition(offset);
    source.Play();
}

SoundSource& SoundPlayer::FadeClip(const SoundClip* clip, float from, float to, float t, CleanUp cleanup) {
    return FadeClip(GetNextAudioSource(), clip, from, to, t, std::move(cleanup));
}

SoundSource& SoundPlayer::FadeClip(SoundSource& source, const SoundClip* clip, float from, float to, float t,
                                   CleanUp cleanup) {
    PlayClip(source, clip, from);
    FadeSource(&source, from, to, t, std::move(cleanup));
    return source;
}

void SoundPlayer::FadeSource(SoundSource* source, float from, float to, float t, CleanUp cleanup) {
    if (!source) return;
    EndFadeOf(*source);
    _fades.push_back({++_lastFade, source, std::move(cleanup)});
    Start(FadeVolumeCR(_lastFade, from, to, t));
}

Task SoundPlayer::FadeVolumeCR(uint32_t name, float from, float to, float t) {
    double start = Scene().Time().Real;
    while (true) {
        auto fade = std::ranges::find(_fades, name, &Fade::Name);
        if (fade == _fades.end()) co_return; // another sound or fade has begun on the source
        auto passed = float(Scene().Time().Real - start);
        SoundSource* source = fade->Source.Live();
        bool done = !source || passed > t;
        if (source) source->SetVolume(_masterVolume * std::lerp(from, to, done ? 1 : t > 0 ? passed / t : 0));
        if (done) {
            EndFade(fade);
            co_return;
        }
        co_await NextFrame();
    }
}

void SoundPlayer::EndFade(std::vector<Fade>::iterator fade) {
    CleanUp cleanup = std::move(fade->Done);
    _fades.erase(fade);
    if (cleanup) cleanup();
}

void SoundPlayer::EndFadeOf(const SoundSource& source) {
    auto fade = std::ranges::find_if(_fades, [&](const Fade& other) { return other.Source == &source; });
    if (fade != _fades.end()) EndFade(fade);
}

SoundSource& SoundPlayer::GetNextAudioSource() {
    EnsurePool();
    for (int look = 1;; ++look) {
        SoundSource& source = *_pool[_poolIndex];
        _poolIndex = (_poolIndex + 1) % _pool.size();
        if (look == LOOKS || !source.IsPlaying()) return source;
    }
}

void SoundPlayer::EnsurePool() {
    for (size_t i = 0; i < _pool.size(); ++i) {
        if (_pool[i].Live()) continue;
        _pool[i] = CreateAudioSource();
        _pool[i]->Object().SetName("Audio Source Pool #" + std::to_string(i));
    }
}

SoundSource& SoundPlayer::CreateAudioSource() { return Object().NewChild("AudioSource").Add<SoundSource>(); }

void SoundPlayer::DestroyAudioSource(SoundSource* source) {
    if (source) source->Object().Destroy();
}

}
