// Reads a clip one audio frame at a time. An audio frame has one sample for the left and one for the right speaker.
#pragma once

#include "engine/sound/sound_clip.h"

struct OggVorbis_File;

namespace tidewake {

struct StereoFrame {
    float Left = 0, Right = 0;
};

class SoundReader {
public:
    // Starts at `start` seconds from the beginning of the clip. If `start` is 0, a sound starts at its next take, and
    // music at the next starting point listed in its file.
    SoundReader(const SoundClip& clip, float start);
    ~SoundReader();

    // Returns the next audio frame, or silence after the end of the current take, see SoundClip. If loop is true,
    // continues with the next take instead, and after the last take starts again from the beginning.
    StereoFrame Next(bool loop);
    bool IsAtEnd() const { return _ended; }
    size_t Position() const { return _block + _next; } // index of the next audio frame in the clip

private:
    void Seek(size_t frame);
    void Fill(); // reads the next block, which is empty at the end

    const SoundClip& _clip;
    std::unique_ptr<OggVorbis_File> _music;
    size_t _readUpTo = 0; // position in the packed file
    std::vector<StereoFrame> _frames;
    size_t _block = 0, _next = 0; // the frame at which _frames begins, and the position in _frames that is read next
    size_t _endOfTake = 0;
    bool _ended = false;
};

}
