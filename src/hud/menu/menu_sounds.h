// The sounds of menus: MenuSoundFXManager plays a sound for each click on a button, and GameMenuSoundFXManager plays
// the sounds for GameMenuEvents.
#pragma once

#include "engine/component.h"

#include <map>

namespace tidewake {

class OrvelButton;
class SoundPlayer;
class SystemContext;
struct GameMenuEvents;
struct OrvelEvents;

class MenuSoundFXManager : public Component {
public:
    MenuSoundFXManager& Setup(SystemContext& system, OrvelEvents& orvelEvents);

private:
    void OnButtonClicked(OrvelButton& button);

    SoundPlayer* _soundPlayer = nullptr;
};

class GameMenuSoundFXManager : public Component {
public:
    GameMenuSoundFXManager& Setup(SystemContext& system, GameMenuEvents& events);

private:
    // If pitch is 0, plays the clip at a slightly random pitch.
    void PlaySoundFX(const std::string& clip, float volume, float pitch = 0);
    // Returns a higher pitch each time the same clip is repeated quickly.
    float HandleIncrementalPitch(const std::string& clip);
    Task SpawnFireworkCR();

    SoundPlayer* _soundPlayer = nullptr;
    struct Shown {
        double At = 0;
        float Pitch = 1;
    };
    std::map<std::string, Shown> _lastRewardShown;
};

}
