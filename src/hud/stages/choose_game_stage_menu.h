// Every place to fish, a tab for each game mode. The backend says which are open.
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
    static ChooseGameStageMenuView& Create(GameMenuContext& context); // asks the backend, and fills in what it answers

private:
    void AskForGameStages(); // until there is an answer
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
