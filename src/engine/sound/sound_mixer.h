// Lays all sounds that play over each other. Voices are started on the main thread and mixed on the sound card's.
#pragma once

#include "engine/sound/sound_reader.h"

#include <mutex>

namespace tidewake {

// How a voice sounds; may change while it plays.
struct VoiceSettings {
    float Volume = 1;
    float Pitch = 1; // 2: twice as fast and an octave up
    bool Loop = false;
};

class SoundMixer {
public:
    static constexpr int RATE = 44100; // frames a second

    // Names the new voice; the names are never used twice, and 0 is none.
    uint32_t Play(const SoundClip& clip, VoiceSettings settings, float start = 0);
    void Change(uint32_t voice, VoiceSettings settings);
    void Stop(uint32_t voice);
    bool IsPlaying(uint32_t voice) const;
    float Position(uint32_t voice) const; // seconds into its clip

    void Mix(std::span<StereoFrame> out);

private:
    struct Voice {
        uint32_t Name;
        const SoundClip* Clip;
        std::unique_ptr<SoundReader> Reader;
        VoiceSettings Settings;
        float Volume;          // moves towards that of the settings, so that nothing clicks
        StereoFrame Now, Next; // two neighbours of the clip
        double Between = 1;    // how far the way from one to the other has come
        bool Stopping = false;
        bool Ended = false;
    };
    const Voice* Find(uint32_t voice) const; // none when it is over
    static void Add(Voice& voice, std::span<StereoFrame> out);

    mutable std::mutex _mutex;
    std::vector<Voice> _voices;
    uint32_t _lastName = 0;
    float _limit = 1; // what the limiter lets through now
};

}
