// The sounds of menus: clicks on every layer, and what happens in the menus of a game.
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
    void PlaySoundFX(const std::string& clip, float volume, float pitch = 0); // 0: a little off, by chance
    float HandleIncrementalPitch(const std::string& clip); // rises while the same sound comes in quick series
    Task SpawnFireworkCR();

    SoundPlayer* _soundPlayer = nullptr;
    struct Shown {
        double At = 0;
        float Pitch = 1;
    };
    std::map<std::string, Shown> _lastRewardShown;
};

}
