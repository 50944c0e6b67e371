#include "engine/sound/sound_reader.h"

#include <vorbis/vorbisfile.h>

namespace tidewake {

constexpr size_t BLOCK = 1024; // maximum number of audio frames that Fill reads at once

SoundReader::SoundReader(const SoundClip& clip, float start) : _clip(clip) {
    if (!clip._packed.empty()) {
        // The decoder keeps a pointer to this object, through which it reads the clip. So the object must not be moved.
        ov_callbacks callbacks{};
        callbacks.read_func = [](void* to, size_t size, size_t count, void* self) {
            auto& reader = *static_cast<SoundReader*>(self);
            size_t length = std::min(size * count, reader._clip._packed.size() - reader._readUpTo);
            std::memcpy(to, reader._clip._packed.data() + reader._readUpTo, length);
            reader._readUpTo += length;
            return length / size;
        };
        callbacks.seek_func = [](void* self, ogg_int64_t offset, int from) {
            auto& reader = *static_cast<SoundReader*>(self);
            auto size = int64_t(reader._clip._packed.size());
            int64_t place = offset + (from == SEEK_CUR ? int64_t(reader._readUpTo) : from == SEEK_END ? size : 0);
            if (place < 0 || place > size) return -1;
            reader._readUpTo = size_t(place);
            return 0;
        };
        callbacks.tell_func = [](void* self) { return long(static_cast<SoundReader*>(self)->_readUpTo); };
        _music = std::make_unique<OggVorbis_File>();
        if (ov_open_callbacks(this, _music.get(), nullptr, 0, callbacks)) _music = nullptr;
    }
    Seek(start > 0 ? size_t(start * float(clip._rate)) : clip.NextStart());
    _endOfTake = clip.EndOfTake(_block);
}

SoundReader::~SoundReader() {
    if (_music) ov_clear(_music.get());
    _clip.Rest();
}

StereoFrame SoundReader::Next(bool loop) {
    if (!loop && Position() == _endOfTake) _ended = true;
    if (_next == _frames.size() && !_ended) {
        Fill();
        if (_frames.empty() && loop) {
            Seek(0);
            Fill();
        }
        _ended = _frames.empty();
    }
    return _ended ? StereoFrame{} : _frames[_next++];
}

void SoundReader::Seek(size_t frame) {
    _block = std::min(frame, _clip._frames);
    _next = 0;
    _frames.clear();
    if (_music) ov_pcm_seek(_music.get(), int64_t(_block));
}

void SoundReader::Fill() {
    _block += _frames.size();
    _next = 0;
    if (_music) {
        float** sides;
        int section;
        long count;
        do count = ov_read_float(_music.get(), &sides, BLOCK, &section);
        while (count == OV_HOLE); // skips damaged parts
        _frames.resize(size_t(std::max(count, 0L)));
        int last = ov_info(_music.get(), -1)->channels - 1;
        for (size_t i = 0; i < _frames.size(); ++i) _frames[i] = {sides[0][i], sides[last][i]};
    } else {
        _frames.resize(_clip._samples.empty() ? 0 : std::min(BLOCK, _clip._frames - _block));
        const int16_t* sample = _clip._samples.data() + _block * size_t(_clip._channels);
        for (StereoFrame& frame : _frames) {
            frame = {float(sample[0]) / 32768, float(sample[_clip._channels - 1]) / 32768};
            sample += _clip._channels;
        }
    }
}

}
