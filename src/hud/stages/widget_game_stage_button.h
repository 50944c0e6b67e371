// The button for a stage: its picture and name, its bonuses, how many players are there, and the player's progress.
#pragma once

#include "backend/token_api.h"
#include "backend/vrask_api.h"
#include "gamedata/game_mode_database.h"
#include "gamedata/game_stage_database.h"
#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"

namespace tidewake {

class GameDatabases;

// Shows the stage's picture undistorted, as large as possible.
class WidgetLocationButton : public OrvelButton {
public:
    static WidgetLocationButton& Create(const GameStageConfig& gameStage, std::string title);
    void SetLocationStats(std::span<const std::string> stats); // shown side by side, each on a plate
    void SetGameStageStats(int playerCount);                   // how many players are on this stage now

protected:
    void LayoutImpl(Rect zone) override;

private:
    float _pictureAspect = 0; // width divided by height; 0 without a picture
    OrvelLayout* _locationStatsHolder = nullptr;
    OrvelSpacer* _gameStageStats = nullptr;
};

class WidgetGameStageButton : public OrvelWidget {
public:
    using Selected = std::function<void(const GameStageConfig&)>;
    static WidgetGameStageButton& Create(OrvelCanvas& canvas, const GameDatabases& databases,
                                         const GameStageConfig& gameStage, bool isUnlocked, Selected onSelected);
    const std::string& GameStageID() const { return _gameStage->Id; }

    // Both updates are ignored while the stage is locked.
    void UpdateGameStageScore(const GameStageScore& score);
    void UpdateGameStageStats(const GameStageStats& stats);

private:
    void AddLock();

    const GameDatabases* _databases = nullptr;
    const GameStageConfig* _gameStage = nullptr;
    const GameModeConfig* _gameMode = nullptr;
    WidgetLocationButton* _locationButton = nullptr;
    bool _isUnlocked = false;
};

}
