// Events of the application as a whole, and errors of the connection to the game server.
#pragma once

#include "common/localization.h"

namespace tidewake {

class UserContext;

struct SystemEvents {
    Event<> SystemPauseEvent, SystemResumeEvent, ScreenSizeChangedEvent;
    Event<float> MusicVolumeChangedEvent, SoundFXVolumeChangedEvent; // 0 to 1
    Event<Language> LanguageChangedEvent;
    Event<bool> VibrationChangedEvent, LowPowerChangedEvent;
    Event<UserContext&> UserContextChangedEvent; // after each login
};

struct BrinehallEvents {
    Event<const std::string&> BrinehallErrorEvent; // such as "disconnect_inactivity"
};

}
