// A temporary folder with the sounds of a test.
#pragma once

#include "engine/sound/sound_mixer.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace tidewake {

class SoundFolder {
public:
    SoundFolder() { setenv("TIDEWAKE_ASSETS", _folder.c_str(), 1); }
    ~SoundFolder() {
        if (_before.empty())
            unsetenv("TIDEWAKE_ASSETS");
        else
            setenv("TIDEWAKE_ASSETS", _before.c_str(), 1);
        std::filesystem::remove_all(_folder);
    }

    void Write(const std::string& name, const std::string& bytes) const {
        auto file = _folder / "sounds" / name;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file, std::ios::binary) << bytes;
    }

    // Returns a wave file whose samples are all at half the full level.
    static std::string Steady(float seconds) {
        constexpr uint32_t RATE = SoundMixer::RATE;
        auto frames = uint32_t(seconds * float(RATE));
        std::string wave = "RIFF" + Bytes(36 + frames * 2) + "WAVEfmt " + Bytes(16) + Bytes(1 | 1 << 16) + Bytes(RATE) +
                           Bytes(RATE * 2) + Bytes(2 | 16 << 16) + "data" + Bytes(frames * 2);
        for (uint32_t i = 0; i < frames; ++i) wave += std::string("\x00\x40", 2);
        return wave;
    }

private:
    static std::string Bytes(uint32_t number) { return {reinterpret_cast<const char*>(&number), 4}; }

    std::string _before = std::getenv("TIDEWAKE_ASSETS") ? std::getenv("TIDEWAKE_ASSETS") : "";
    std::filesystem::path _folder =
        std::filesystem::temp_directory_path() / ("tidewake-sounds-" + std::to_string(getpid()));
};

}
