// The sound output of a scene. It is silent while the application is paused.
#pragma once

#include "engine/component.h"
#include "engine/sound/sound_mixer.h"

namespace tidewake {

class SoundOutput : public Component {
public:
    static SoundOutput& Of(const class Scene& scene); // created by the first call

    SoundMixer& Mixer() { return _mixer; }

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    SoundMixer _mixer;
    uint32_t _device = 0;
};

}
