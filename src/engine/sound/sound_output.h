// The sound card of a scene. It falls silent while the application is away.
#pragma once

#include "engine/component.h"
#include "engine/sound/sound_mixer.h"

namespace tidewake {

class SoundOutput : public Component {
public:
    static SoundOutput& Of(const class Scene& scene); // made when first asked for

    SoundMixer& Mixer() { return _mixer; }

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    SoundMixer _mixer;
    uint32_t _device = 0;
};

}
