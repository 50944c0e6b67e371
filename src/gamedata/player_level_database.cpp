#include "gamedata/player_level_database.h"

namespace tidewake {

void PlayerLevelDatabase::AfterReading() {
    _configPerModeAndLevel.clear();
    for (const PlayerLevelConfig& config : _playerLevelConfig)
        _configPerModeAndLevel[config.GameModeID][config.Level] = &config;
}

const PlayerLevelDatabase::Levels& PlayerLevelDatabase::LevelsOf(const std::string& gameModeID) const {
    static const Levels NONE;
    auto found = _configPerModeAndLevel.find(gameModeID);
    if (found != _configPerModeAndLevel.end()) return found->second;
    LogWarning("Missing gameModeID from PlayerLevelDatabase: " + gameModeID);
    return NONE;
}

const PlayerLevelConfig* PlayerLevelDatabase::Find(const std::string& gameModeID, int level) const {
    const Levels& levels = LevelsOf(gameModeID);
    auto found = levels.find(level);
    return found == levels.end() ? nullptr : found->second;
}

int PlayerLevelDatabase::GetLevel(const std::string& gameModeID, int xp) const {
    const Levels& levels = LevelsOf(gameModeID);
    if (levels.empty()) return 0;
    int level = 1;
    for (auto next = levels.find(2); next != levels.end() && next->first == level + 1 && next->second->XP <= xp; ++next)
        ++level;
    return level;
}

int PlayerLevelDatabase::GetLevelMax(const std::string& gameModeID) const { return int(LevelsOf(gameModeID).size()); }

std::optional<GoodsInventory> PlayerLevelDatabase::GetBaseRewards(const std::string& gameModeID, int level) const {
    const PlayerLevelConfig* config = Find(gameModeID, level);
    return config ? std::optional(GoodsInventory::Of({config->BaseReward1, config->BaseReward2})) : std::nullopt;
}

std::optional<GoodsInventory> PlayerLevelDatabase::GetVIPRewards(const std::string& gameModeID, int level) const {
    const PlayerLevelConfig* config = Find(gameModeID, level);
    return config ? std::optional(GoodsInventory::Of({config->VIPReward1, config->VIPReward2})) : std::nullopt;
}

int PlayerLevelDatabase::GetLevelXPNeeded(const std::string& gameModeID, int level) const {
    const PlayerLevelConfig* config = Find(gameModeID, level);
    return config ? config->XP : 0;
}

}
