// The button for a stage: its picture and name, its bonuses, how many players are there, and the player's progress.
#pragma once

#include "backend/token_api.h"
#include "backend/vrask_api.h"
#include "gamedata/game_mode_database.h"
#include "gamedata/game_stage_database.h"
#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"

#include <vector>

namespace tidewake {

class GameDatabases;
class OrvelIcon;
class OrvelSpriteRenderer;
struct Picture;

// Shows the stage's picture undistorted, as large as possible.
class WidgetLocationButton : public OrvelButton {
public:
    static WidgetLocationButton& Create(const GameStageConfig& gameStage, std::string title, bool isUnlocked);
    void AddLights(std::string_view path);      // what shines in front of the darkened picture of a locked stage
    void ContinuePicture(OrvelWidget& margins); // margins: covers what reaches beyond the row
    void SetLocationStats(std::span<const std::string> stats); // shown side by side, each on a plate
    void SetGameStageStats(int playerCount);                   // how many players are on this stage now

    bool ScreenPositionIsInZone(Vec2 position) const override;

protected:
    void LayoutImpl(Rect zone) override;
    void LayoutChildsImpl() override;

private:
    // Shows a picture with its waves, its fish and so on. A mirrored copy has no fish.
    OrvelSpriteRenderer& CreateMoving(const Picture* picture, bool isMirrored = false) const;

    const GameStageConfig* _gameStage = nullptr;
    const Picture* _picture = nullptr; // null if the stage has none
    const Picture* _lights = nullptr;  // null unless the stage is locked
    float _pictureAspect = 0;          // width divided by height; 0 without a picture
    std::vector<OrvelIcon*> _beside;   // what continues the picture, alternately at the left and at the right
    OrvelWidget* _margins = nullptr;
    bool _fillsRow = false; // true while the pictures at both sides are shown
    OrvelLayout* _locationStatsHolder = nullptr;
    OrvelSpacer* _gameStageStats = nullptr;
};

class WidgetGameStageButton : public OrvelWidget {
public:
    using Selected = std::function<void(const GameStageConfig&)>;
    static WidgetGameStageButton& Create(OrvelCanvas& canvas, const GameDatabases& databases,
                                         const GameStageConfig& gameStage, bool isUnlocked, Selected onSelected);
    const std::string& GameStageID() const { return _gameStage->Id; }

    // Fills the space at both sides with a mirrored copy of the picture. The surrounding list must clip it.
    void ContinuePicture();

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
