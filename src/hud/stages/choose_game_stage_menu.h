// The menu of all stages, with a tab for each game mode. The backend tells which stages are unlocked.
#pragma once

#include "hud/stages/widget_game_stage_button.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_tabber.h"
#include "ui/orvel_view.h"

#include <map>

namespace tidewake {

class GameMenuContext;

class ChooseGameStageMenuView : public OrvelView {
public:
    static ChooseGameStageMenuView& Create(GameMenuContext& context); // the stages appear once the backend has replied

private:
    void AskForGameStages(); // repeats the request until it succeeds
    void AddGameStageButtons(const std::vector<GameStage>& stages);
    OrvelScroller& GetList(const std::string& gameMode);
    void OnGameStageSelected(const GameStageConfig& stage);

    GameMenuContext* _context = nullptr;
    OrvelTabber* _tabber = nullptr;
    OrvelWidget* _wheel = nullptr;
    std::map<std::string, OrvelScroller*> _scrollers;                // by game mode
    std::map<std::string, WidgetGameStageButton*> _gameStageButtons; // by stage
    bool _gameStageButtonClicked = false;
};

}
