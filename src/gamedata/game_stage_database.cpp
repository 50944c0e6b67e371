#include "gamedata/game_stage_database.h"

#include "common/localization.h"

namespace tidewake {

ScheduledItem GameStageConfig::Season() const {
    return {TimeUtil::Parse(TimeStart, DateTime::Min()), TimeUtil::Parse(TimeEnd, DateTime::Max())};
}

const GameStageConfig* GameStageDatabase::GetGameStageConfigUnlockedAtLevel(std::string_view gameModeID,
                                                                            int level) const {
    for (const GameStageConfig& stage : _rows)
        if (stage.GameModeID == gameModeID && stage.LevelRequired == level) return &stage;
    return nullptr;
}

const GameStageConfig* GameStageDatabase::GetNextUnlockGameStage(std::string_view gameModeID, int playerLevel) const {
    for (const GameStageConfig& stage : _rows)
        if (stage.GameModeID == gameModeID && stage.LevelRequired > playerLevel) return &stage;
    return nullptr;
}

}
