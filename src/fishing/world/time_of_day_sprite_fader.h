// A picture that has one form for each weather and time of day, and fades from one to the next.
#pragma once

#include "engine/render/sprite_renderer.h"
#include "model/wire_enums.h"

namespace tidewake {

class EnvironmentManager;

class TimeOfDaySpriteFader : public Component {
public:
    // Pictures are named after the status: "World/WorldTropical/sky" has "…/skyDay". One that has none is not shown.
    TimeOfDaySpriteFader& Setup(EnvironmentManager& environmentManager, std::string pictures);
    static const Picture* PictureFor(const std::string& pictures, MeteoStatus status);

private:
    void OnMeteoStatusChanged(MeteoStatus status);
    Task FadeCR();

    const EnvironmentManager* _environmentManager = nullptr;
    std::string _pictures;
    SpriteRenderer *_renderer = nullptr, *_fader = nullptr;
    const Picture* _past = nullptr;         // of the weather before this one
    std::optional<const Picture*> _pending; // the newest one that waits; none may be "nothing"
    TaskHandle _fading;
};

}
