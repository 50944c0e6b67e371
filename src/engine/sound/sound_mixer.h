// Mixes all sounds that are playing. Voices are started on the main thread and mixed on the sound card's thread.
#pragma once

#include "engine/sound/sound_reader.h"

#include <mutex>

namespace tidewake {

// How a voice sounds. These settings may change while it plays.
struct VoiceSettings {
    float Volume = 1;
    float Pitch = 1; // 2: twice as fast and an octave up
    bool Loop = false;
};

class SoundMixer {
public:
    static constexpr int RATE = 44100; // sample rate in Hz

    // Returns a number that identifies the new voice. It is never 0 and never used again.
    uint32_t Play(const SoundClip& clip, VoiceSettings settings, float start = 0);
    void Change(uint32_t voice, VoiceSettings settings);
    void Stop(uint32_t voice);
    void KeepOnlyLoops(); // ends all other sounds at once
    bool IsPlaying(uint32_t voice) const;
    float Position(uint32_t voice) const; // seconds since the beginning of its clip

    void Mix(std::span<StereoFrame> out);

private:
    struct Voice {
        uint32_t Name;
        const SoundClip* Clip;
        std::unique_ptr<SoundReader> Reader;
        VoiceSettings Settings;
        float Volume;          // moves gradually to Settings.Volume, to avoid clicks
        StereoFrame Now, Next; // two neighbouring frames of the clip
        double Between = 1;    // how far the position has moved from Now (0) to Next (1)
        bool Stopping = false;
        bool Ended = false;
    };
    const Voice* Find(uint32_t voice) const; // null if it has ended or was stopped
    static void Add(Voice& voice, std::span<StereoFrame> out);

    mutable std::mutex _mutex;
    std::vector<Voice> _voices;
    uint32_t _lastName = 0;
    float _limit = 1; // current factor of the limiter, by which it multiplies the mix
};

}
