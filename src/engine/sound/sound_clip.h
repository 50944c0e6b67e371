// A sound or a piece of music, known by its resource path: "HookCastSFX", "Ambiant/Water". Some sounds have several
// takes, which are recordings of the same sound that are played in turn.
#pragma once

#include "engine/standard.h"

namespace tidewake {

class SoundClip {
public:
    SoundClip() = default;
    SoundClip(const SoundClip&) = delete;
    ~SoundClip();

    // Returns the same clip each time. If the file is missing or damaged, returns null and logs a warning once.
    static const SoundClip* Load(std::string_view path);
    static bool Exists(std::string_view path);

    float Length() const { return float(_frames) / float(_rate); }          // seconds
    float TakeLength() const { return float(EndOfTake(0)) / float(_rate); } // seconds of the first take
    int Rate() const { return _rate; }                                      // sample rate in Hz

private:
    friend class SoundReader;
    void Rest() const;                      // frees the memory that playing music has used
    bool ReadWave(const std::string& file); // adds a take after those already read
    bool ReadVorbis(const std::string& file);
    size_t NextStart() const { return _starts.empty() ? 0 : _starts[_timesStarted++ % _starts.size()]; }
    size_t EndOfTake(size_t frame) const; // the end of the take that contains this audio frame

    size_t _frames = 0;
    int _rate = 1;
    int _channels = 1;
    std::vector<int16_t> _samples; // only for short sounds
    std::span<const char> _packed; // only for music: the compressed file, which is decoded while it plays
    std::vector<size_t> _starts;   // audio frames at which playing can start; each new voice uses the next one
    mutable size_t _timesStarted = 0;
};

}
