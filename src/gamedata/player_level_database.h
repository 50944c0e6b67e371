// The curve of experience, and what each new level gives.
#pragma once

#include "gamedata/config_table.h"
#include "model/goods_inventory.h"

#include <map>

namespace tidewake {

struct PlayerLevelConfig {
    std::string GameModeID;
    int Level = 0;
    int XP = 0; // in all, at which the level is reached
    std::optional<GoodsItem> BaseReward1, BaseReward2;
    std::optional<GoodsItem> VIPReward1, VIPReward2; // on top, for players with the pass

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

// Every lookup warns when the game mode has no levels.
class PlayerLevelDatabase {
public:
    const char* GetConfigName() const { return "PlayerLevel"; }
    const std::vector<PlayerLevelConfig>& GetConfigs() const { return _playerLevelConfig; }

    int GetLevel(const std::string& gameModeID, int xp) const; // 1 without a row; stops at the first gap
    int GetLevelMax(const std::string& gameModeID) const;      // the number of rows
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
