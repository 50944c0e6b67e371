// Which tutorials the player has completed, as last reported by the server.
#pragma once

#include "engine/event.h"
#include "gamedata/game_mode_database.h"

namespace tidewake {

struct PlayerTutorialEvents {
    Event<> TutorialStatesChangedEvent; // raised at each report from the server, even if nothing has changed
    Event<> FirstTutorialShownEvent, LastTutorialCompletedEvent;
};

class PlayerTutorialManager {
public:
    explicit PlayerTutorialManager(const GameModeConfig& gameModeConfig)
        : _hasFishUpgrades(gameModeConfig.FishUpgrade) {}
    PlayerTutorialEvents& Events() { return _events; }

    void UpdateStates(uint32_t states) {
        _states = states;
        _events.TutorialStatesChangedEvent.Raise();
    }
    bool IsCompleted(TutorialID id) const {
        // In a game mode without fish upgrades, the tutorials about them count as completed.
        constexpr uint32_t ABOUT_FISH_UPGRADES = 1u << int(TutorialID::LevelUpFish) |
                                                 1u << int(TutorialID::KeepFishing) |
                                                 1u << int(TutorialID::LevelUpFishReminder);
        return (_states | (_hasFishUpgrades ? 0 : ABOUT_FISH_UPGRADES)) >> (int(id) % 32) & 1;
    }

private:
    uint32_t _states = 0; // bit n is set if the tutorial with number n is completed
    bool _hasFishUpgrades;
    PlayerTutorialEvents _events;
};

}
