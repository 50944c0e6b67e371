// The stages where players fish. Each stage belongs to one world, and defines which fish live there, how many, and how
// strong they are.
#pragma once

#include "common/text_format.h"
#include "gamedata/config_table.h"
#include "gamedata/scheduled_item.h"

namespace tidewake {

struct GameStageConfig {
    std::string Id, WorldId, GameModeID, FishFilterID, BaseBait, TimeStart, TimeEnd;
    int LevelRequired = 0;
    bool AlwaysUnlocked = false;
    float FishPowerBoost = 0; // additional hit points of every fish
    float FishValueMult = 0;
    int MaxPlayerCount = 0;
    int WorldWidth = 0, WorldHeight = 0;
    int WaterMinDepth = 0, WaterMaxDepth = 0;
    int MaxFishSpawned = 0, MaxSpecialFishSpawned = 0;
    int FishLifetimeMin = 0, FishLifetimeMax = 0; // seconds
    // The highest tension that the fishing line can hold for long. The next three fields set how hard fish pull.
    float FLCMaxTension = 0;
    float FLCBaseFishPower = 0, FLCExtraPowerPerRarityLevel = 0, FLCExtraPowerForScaleFactor = 0;
    int Index = 0; // the stage's number within its game mode, from 0

    bool IsSeasonal() const { return !TimeStart.empty() || !TimeEnd.empty(); }
    ScheduledItem Season() const; // from TimeStart to TimeEnd; an empty date means no limit
    std::string TitleId() const { return "txt_" + Id + "Title"; }
    std::string GetMenuPrefabPath() const { return PictureOf("menuBackground"); }
    std::string GetMenuPortraitPath() const { return PictureOf("menuPortrait"); } // for the announcement of the stage
    std::string GetReefPath() const { return PictureOf("reef"); }                 // a nine-slice with the sea floor
    std::string GetSkylinePath() const { return PictureOf("skyline"); } // behind the stage's name in the fish book

    template<class Visitor> void Fields(Visitor& field) {
        field("Id", Id);
        field("WorldId", WorldId);
        field("GameModeID", GameModeID);
        field("FishFilterID", FishFilterID);
        field("BaseBait", BaseBait);
        field("TimeStart", TimeStart);
        field("TimeEnd", TimeEnd);
        field("LevelRequired", LevelRequired);
        field("AlwaysUnlocked", AlwaysUnlocked);
        field("FishPowerBoost", FishPowerBoost);
        field("FishValueMult", FishValueMult);
        field("MaxPlayerCount", MaxPlayerCount);
        field("WorldWidth", WorldWidth);
        field("WorldHeight", WorldHeight);
        field("WaterMinDepth", WaterMinDepth);
        field("WaterMaxDepth", WaterMaxDepth);
        field("MaxFishSpawned", MaxFishSpawned);
        field("MaxSpecialFishSpawned", MaxSpecialFishSpawned);
        field("FishLifetimeMin", FishLifetimeMin);
        field("FishLifetimeMax", FishLifetimeMax);
        field("FLCMaxTension", FLCMaxTension);
        field("FLCBaseFishPower", FLCBaseFishPower);
        field("FLCExtraPowerPerRarityLevel", FLCExtraPowerPerRarityLevel);
        field("FLCExtraPowerForScaleFactor", FLCExtraPowerForScaleFactor);
        field("Index", Index);
    }

private:
    std::string PictureOf(const char* kind) const {
        return "Icons/" + (kind + StringUtil::UppercaseFirst(WorldId)) + "Prefab";
    }
};

class GameStageDatabase : public ConfigTable<GameStageConfig> {
public:
    static constexpr const char* TutorialGameStageID = "gameStageTutorial";
    static constexpr const char* AdventureFirstGameStageID = "gameStageAdventure1";

    GameStageDatabase() : ConfigTable("GameStage", "_gameStageConfig", false) {}
    const GameStageConfig* GetGameStageConfig(std::string_view gameStageId) const {
        return FindOrWarn(gameStageId, "gameStageId");
    }
    const std::vector<GameStageConfig>& GetGameStageConfigs() const { return _rows; }
    const GameStageConfig* GetFirstAdventureGameStage() const { return GetGameStageConfig(AdventureFirstGameStageID); }
    const GameStageConfig* GetGameStageConfigUnlockedAtLevel(std::string_view gameModeID, int level) const;
    // Returns the first stage in the table that needs a higher level than the player's.
    const GameStageConfig* GetNextUnlockGameStage(std::string_view gameModeID, int playerLevel) const;

    void ParseConfig(const CSVData& sheet);
    void Generate();
};

}
