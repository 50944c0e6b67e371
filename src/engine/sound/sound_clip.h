// A sound or a piece of music, known by its resource path: "HookCastSFX", "Ambiant/Water".
#pragma once

#include "engine/standard.h"

namespace tidewake {

class SoundClip {
public:
    SoundClip() = default;
    SoundClip(const SoundClip&) = delete;
    ~SoundClip();

    // The same clip each time. None, after one line in the log, when it is missing or damaged.
    static const SoundClip* Load(std::string_view path);
    static bool Exists(std::string_view path);

    float Length() const { return float(_frames) / float(_rate); }          // seconds
    float TakeLength() const { return float(EndOfTake(0)) / float(_rate); } // of the first; others are as long
    int Rate() const { return _rate; }                                      // frames a second

private:
    friend class SoundReader;
    void Rest() const;                      // music that has stopped takes no memory
    bool ReadWave(const std::string& file); // behind the takes that were read before
    bool ReadVorbis(const std::string& file);
    size_t NextStart() const { return _starts.empty() ? 0 : _starts[_timesStarted++ % _starts.size()]; }
    size_t EndOfTake(size_t frame) const; // where the next one begins

    size_t _frames = 0;
    int _rate = 1;
    int _channels = 1;
    std::vector<int16_t> _samples; // of a short sound
    std::span<const char> _packed; // music stays in its file and is unpacked while it plays
    std::vector<size_t> _starts;   // frames at which it may begin: at another one each time, so that it doesn't tire
    mutable size_t _timesStarted = 0;
};

}
