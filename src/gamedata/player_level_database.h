// How much experience each level needs, and the rewards for reaching it.
#pragma once

#include "gamedata/config_table.h"
#include "model/goods_inventory.h"

#include <map>

namespace tidewake {

struct PlayerLevelConfig {
    std::string GameModeID;
    int Level = 0;
    int XP = 0; // total experience at which the level is reached
    std::optional<GoodsItem> BaseReward1, BaseReward2;
    std::optional<GoodsItem> VIPReward1, VIPReward2; // additional rewards for players with the VIP pass

    template<class Visitor> void Fields(Visitor& field) {
        field("GameModeID", GameModeID);
        field("Level", Level);
        field("XP", XP);
        field("BaseReward1", BaseReward1);
        field("BaseReward2", BaseReward2);
        field("VIPReward1", VIPReward1);
        field("VIPReward2", VIPReward2);
    }
};

// All lookups log a warning if the game mode has no levels.
class PlayerLevelDatabase {
public:
    const char* GetConfigName() const { return "PlayerLevel"; }
    const std::vector<PlayerLevelConfig>& GetConfigs() const { return _playerLevelConfig; }

    // Level 1 needs no row. If a level is missing in the table, the levels above it can't be reached.
    int GetLevel(const std::string& gameModeID, int xp) const;
    int GetLevelMax(const std::string& gameModeID) const; // the number of rows, not the highest level
    std::optional<GoodsInventory> GetBaseRewards(const std::string& gameModeID, int level) const;
    std::optional<GoodsInventory> GetVIPRewards(const std::string& gameModeID, int level) const;
    int GetLevelXPNeeded(const std::string& gameModeID, int level) const;
    int GetLevelXPNeededDelta(const std::string& gameModeID, int level) const {
        return GetLevelXPNeeded(gameModeID, level) - GetLevelXPNeeded(gameModeID, level - 1);
    }

    template<class Visitor> void Fields(Visitor& field) { field("_playerLevelConfig", _playerLevelConfig); }
    void AfterReading();
    void ParseConfig(const CSVData& sheet);

private:
    using Levels = std::map<int, const PlayerLevelConfig*>;
    const Levels& LevelsOf(const std::string& gameModeID) const;
    const PlayerLevelConfig* Find(const std::string& gameModeID, int level) const;

    std::vector<PlayerLevelConfig> _playerLevelConfig;
    std::map<std::string, Levels> _configPerModeAndLevel;
};

}
