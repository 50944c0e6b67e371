#include "engine/sound/sound_mixer.h"

namespace tidewake {

namespace {

// The sounds are so quiet that a busy scene peaks at -11 dB. The mix is amplified by 8 dB, and a limiter keeps it below
// -1 dB.
constexpr float GAIN = 2.5f, CEILING = 0.89f;
constexpr float RECOVERY = 0.2f; // seconds until the limiter has recovered by two thirds

}

uint32_t SoundMixer::Play(const SoundClip& clip, VoiceSettings settings, float start) {
    auto reader = std::make_unique<SoundReader>(clip, start);
    std::lock_guard lock(_mutex);
    std::erase_if(_voices, [](const Voice& voice) { return voice.Ended; });
    float volume = start > 0 ? 0 : settings.Volume; // fades in sounds that start in the middle
    _voices.push_back({++_lastName, &clip, std::move(reader), settings, volume});
    return _lastName;
}

void SoundMixer::Change(uint32_t name, VoiceSettings settings) {
    std::lock_guard lock(_mutex);
    if (auto* voice = const_cast<Voice*>(Find(name))) voice->Settings = settings;
}

void SoundMixer::Stop(uint32_t name) {
    std::lock_guard lock(_mutex);
    if (auto* voice = const_cast<Voice*>(Find(name))) voice->Stopping = true;
}

void SoundMixer::KeepOnlyLoops() {
    std::lock_guard lock(_mutex);
    std::erase_if(_voices, [](const Voice& voice) { return voice.Stopping || !voice.Settings.Loop; });
}

bool SoundMixer::IsPlaying(uint32_t name) const {
    std::lock_guard lock(_mutex);
    return Find(name);
}

float SoundMixer::Position(uint32_t name) const {
    std::lock_guard lock(_mutex);
    const Voice* voice = Find(name);
    return voice ? float(voice->Reader->Position()) / float(voice->Clip->Rate()) : 0;
}

const SoundMixer::Voice* SoundMixer::Find(uint32_t name) const {
    auto place = std::ranges::find(_voices, name, &Voice::Name);
    return place == _voices.end() || place->Stopping || place->Ended ? nullptr : &*place;
}

void SoundMixer::Mix(std::span<StereoFrame> out) {
    std::ranges::fill(out, StereoFrame{});
    {
        std::lock_guard lock(_mutex);
        for (Voice& voice : _voices)
            if (!voice.Ended) Add(voice, out);
    }
    const float opening = 1 / (RECOVERY * RATE);
    for (StereoFrame& frame : out) {
        float peak = GAIN * std::max(std::abs(frame.Left), std::abs(frame.Right));
        _limit += (1 - _limit) * opening;
        if (peak * _limit > CEILING) _limit = CEILING / peak;
        frame.Left *= GAIN * _limit;
        frame.Right *= GAIN * _limit;
    }
}

void SoundMixer::Add(Voice& voice, std::span<StereoFrame> out) {
    float target = voice.Stopping ? 0 : voice.Settings.Volume;
    float change = (target - voice.Volume) / float(out.size());
    double step = std::max(voice.Settings.Pitch, 0.f) * float(voice.Clip->Rate()) / RATE;
    for (StereoFrame& frame : out) {
        for (; voice.Between >= 1; --voice.Between) {
            voice.Now = voice.Next;
            voice.Next = voice.Reader->Next(voice.Settings.Loop);
        }
        auto between = float(voice.Between);
        voice.Volume += change;
        frame.Left += voice.Volume * (voice.Now.Left + between * (voice.Next.Left - voice.Now.Left));
        frame.Right += voice.Volume * (voice.Now.Right + between * (voice.Next.Right - voice.Now.Right));
        voice.Between += step;
    }
    voice.Volume = target;
    voice.Ended = voice.Stopping || voice.Reader->IsAtEnd();
}

}
