// A picture that has a version for each time of day and weather, and fades from one to the next.
#pragma once

#include "engine/render/sprite_renderer.h"
#include "model/wire_enums.h"

namespace tidewake {

class EnvironmentManager;

class TimeOfDaySpriteFader : public Component {
public:
    // The names of the pictures end in the status: "World/WorldTropical/sky" stands for "World/WorldTropical/skyDay"
    // and so on. If there is none for the current status, nothing is shown.
    TimeOfDaySpriteFader& Setup(EnvironmentManager& environmentManager, std::string pictures);
    static const Picture* PictureFor(const std::string& pictures, MeteoStatus status);

private:
    void OnMeteoStatusChanged(MeteoStatus status);
    Task FadeCR();

    const EnvironmentManager* _environmentManager = nullptr;
    std::string _pictures;
    SpriteRenderer *_renderer = nullptr, *_fader = nullptr;
    const Picture* _past = nullptr; // the picture before the current one
    // The picture to fade to next. Null fades to nothing; empty means that there is nothing to do.
    std::optional<const Picture*> _pending;
    TaskHandle _fading;
};

}
