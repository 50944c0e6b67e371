#include "engine/sound/sound_output.h"

#include "engine/log.h"
#include "engine/scene.h"

#include <SDL.h>

namespace tidewake {

SoundOutput& SoundOutput::Of(const class Scene& scene) {
    auto* output = scene.Root().Get<SoundOutput>();
    return output ? *output : scene.Root().Add<SoundOutput>();
}

void SoundOutput::OnCreate() {
    SDL_AudioSpec format{};
    format.freq = SoundMixer::RATE;
    format.format = AUDIO_F32SYS;
    format.channels = 2;
    format.samples = 1024; // audio frames per callback: 23 ms of sound
    format.userdata = &_mixer;
    format.callback = [](void* mixer, uint8_t* bytes, int size) {
        static_cast<SoundMixer*>(mixer)->Mix(
            {reinterpret_cast<StereoFrame*>(bytes), size_t(size) / sizeof(StereoFrame)});
    };
    auto open = [&] {
        if (SDL_InitSubSystem(SDL_INIT_AUDIO)) return false;
        _device = SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
        if (!_device) SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return _device != 0;
    };
    if (!open()) {
        // Without a sound card, a dummy driver plays the sounds, so that they still end after their normal time.
        LogWarning(std::string("No sound device found: ") + SDL_GetError());
        SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
        if (!open()) return;
    }
    SDL_PauseAudioDevice(_device, Scene().IsPaused());
    Scene().PauseEvent.Join(*this, [this] { SDL_PauseAudioDevice(_device, true); });
    Scene().ResumeEvent.Join(*this, [this] {
        _mixer.KeepOnlyLoops(); // the sounds that were started during the pause would all be heard now
        SDL_PauseAudioDevice(_device, false);
    });
}

void SoundOutput::OnDestroy() {
    if (!_device) return;
    SDL_CloseAudioDevice(_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}
