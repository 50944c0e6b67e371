// Walks through a clip, frame by frame.
#pragma once

#include "engine/sound/sound_clip.h"

struct OggVorbis_File;

namespace tidewake {

struct StereoFrame {
    float Left = 0, Right = 0;
};

class SoundReader {
public:
    SoundReader(const SoundClip& clip, float start); // seconds into it; 0: where it begins this time
    ~SoundReader();

    // Silence from the end of its take on; a looping one goes through all of them, again and again.
    StereoFrame Next(bool loop);
    bool IsAtEnd() const { return _ended; }
    size_t Position() const { return _block + _next; } // the frame that comes next

private:
    void Seek(size_t frame);
    void Fill(); // the next block; an empty one at the end

    const SoundClip& _clip;
    std::unique_ptr<OggVorbis_File> _music;
    size_t _readUpTo = 0; // of the packed file
    std::vector<StereoFrame> _frames;
    size_t _block = 0, _next = 0; // where _frames begins in the clip, and the next of them
    size_t _endOfTake = 0;
    bool _ended = false;
};

}
