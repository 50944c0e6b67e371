#include "gamedata/game_stage_database.h"

#include "gamedata/authoring/csv_data.h"

namespace tidewake {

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

void GameStageDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        if (sheet.GetString(line, "Id").empty() || sheet.TryGetBool(line, "Ignore", false)) continue;
        GameStageConfig stage;
        auto read = [&]<class T>(const char* name, T& value) {
            if constexpr (std::is_same_v<T, std::string>)
                value = sheet.GetString(line, name);
            else if constexpr (std::is_same_v<T, bool>)
                value = sheet.GetBool(line, name);
            else if constexpr (std::is_same_v<T, int>)
                value = sheet.GetInt(line, name);
            else
                value = sheet.GetFloat(line, name);
        };
        stage.Authored(read);
        sheet.GetReference(line, "WorldId", "World");
        sheet.GetReference(line, "GameModeID", "GameMode");
        sheet.GetReference(line, "FishFilterID", "FishFilter");
        sheet.GetReference(line, "BaseBait", "Bait");
        stage.Index = !_rows.empty() && _rows.back().GameModeID == stage.GameModeID ? _rows.back().Index + 1 : 0;
        _rows.push_back(std::move(stage));
    }
}

void GameStageDatabase::Generate() {
    auto check = [this](const char* id, const char* message) {
        if (std::ranges::none_of(_rows, [id](auto& stage) { return stage.Id == id; }))
            LogError(FormatText(message, {id}));
    };
    check(TutorialGameStageID, "Tutorial game stage is missing from database (expected game stage with ID: {0})");
    check(AdventureFirstGameStageID,
          "Firstadventure game stage is missing from database (expected game stage with ID: {0})");
}

}
