#include "engine/sound/sound_clip.h"

#include "engine/device/files.h"
#include "engine/log.h"

#include <SDL_audio.h>

#include <fcntl.h>
#include <filesystem>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <vorbis/vorbisfile.h>

namespace tidewake {

namespace {

std::string FileOf(std::string_view path) {
    std::string file = Files::AssetsFolder() + "/sounds/" + std::string(path);
    for (const char* kind : {".wav", ".ogg"})
        if (std::filesystem::exists(file + kind)) return file + kind;
    return {};
}

}

bool SoundClip::Exists(std::string_view path) { return !FileOf(path).empty(); }

const SoundClip* SoundClip::Load(std::string_view path) {
    static auto& clips = *new std::unordered_map<std::string, std::unique_ptr<SoundClip>>;
    auto [place, isNew] = clips.try_emplace(std::string(path));
    if (!isNew) return place->second.get();

    std::string file = FileOf(path);
    if (file.empty()) {
        LogWarning("There is no sound \"" + std::string(path) + "\"");
        return nullptr;
    }
    auto clip = std::make_unique<SoundClip>();
    bool isWhole = file.ends_with(".wav") ? clip->ReadWave(file) : clip->ReadVorbis(file);
    // Sounds that are heard often have several takes: "Splash.wav", "Splash-2.wav" ...
    for (int take = 2; isWhole && !(file = FileOf(std::string(path) + "-" + std::to_string(take))).empty(); ++take)
        isWhole = clip->ReadWave(file);
    if (!isWhole) {
        LogWarning("The sound file " + file + " is damaged");
        return nullptr;
    }
    return (place->second = std::move(clip)).get();
}

bool SoundClip::ReadWave(const std::string& file) {
    SDL_AudioSpec format;
    uint8_t* bytes;
    uint32_t size;
    if (!SDL_LoadWAV(file.c_str(), &format, &bytes, &size)) return false;
    _rate = format.freq;
    _channels = format.channels;
    _starts.push_back(_frames);
    if (format.format == AUDIO_S16LSB && _channels <= 2) {
        auto* samples = reinterpret_cast<const int16_t*>(bytes);
        _samples.insert(_samples.end(), samples, samples + size / sizeof(int16_t));
        _frames = _samples.size() / size_t(_channels);
    }
    SDL_FreeWAV(bytes);
    return _frames > _starts.back() && _rate > 0;
}

SoundClip::~SoundClip() {
    if (!_packed.empty()) munmap(const_cast<char*>(_packed.data()), _packed.size());
}

void SoundClip::Rest() const {
    if (!_packed.empty()) madvise(const_cast<char*>(_packed.data()), _packed.size(), MADV_DONTNEED);
}

size_t SoundClip::EndOfTake(size_t frame) const {
    size_t end = _frames;
    for (size_t start : _starts)
        if (start > frame) end = std::min(end, start);
    return end;
}

bool SoundClip::ReadVorbis(const std::string& file) {
    int opened = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat facts;
    if (opened >= 0 && !fstat(opened, &facts) && facts.st_size > 0) {
        void* start = mmap(nullptr, size_t(facts.st_size), PROT_READ, MAP_PRIVATE, opened, 0);
        if (start != MAP_FAILED) _packed = {static_cast<const char*>(start), size_t(facts.st_size)};
    }
    if (opened >= 0) close(opened);
    OggVorbis_File music;
    if (ov_fopen(file.c_str(), &music)) return false;
    _rate = int(ov_info(&music, -1)->rate);
    _channels = ov_info(&music, -1)->channels;
    _frames = size_t(std::max<int64_t>(ov_pcm_total(&music, -1), 0));
    const vorbis_comment& comments = *ov_comment(&music, -1);
    for (const char* comment : std::span(comments.user_comments, size_t(comments.comments)))
        if (std::string_view(comment).starts_with("START=")) _starts.push_back(size_t(std::atoll(comment + 6)));
    ov_clear(&music);
    return !_packed.empty() && _frames > 0 && _rate > 0 && _channels <= 2;
}

}
