// Features that depend on the session's game mode and on the player's tags.
#pragma once

#include "backend/user.h"
#include "gamedata/game_mode_database.h"

namespace tidewake {

class GameFeatures {
public:
    GameFeatures(const GameModeConfig& gameModeConfig, std::shared_ptr<const User> user)
        : _gameModeConfig(gameModeConfig)
        , _user(std::move(user)) {}

    bool BaitMultiplier() const {
        return _gameModeConfig.OffersBaitMultiplier([this](const char* tag) { return HasTag(tag); });
    }
    bool ChestSlots() const { return !_gameModeConfig.IsTutorial; }
    bool NoHUD() const { return _noHUDEnabled && HasTag("tester"); }
    void SetNoHUD(bool enabled) { _noHUDEnabled = enabled; }

private:
    bool HasTag(std::string_view tag) const { return _user && _user->HasTag(tag); }

    GameModeConfig _gameModeConfig;
    std::shared_ptr<const User> _user;
    bool _noHUDEnabled = false;
};

}
