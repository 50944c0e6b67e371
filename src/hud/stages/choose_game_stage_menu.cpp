#include "hud/stages/choose_game_stage_menu.h"

#include "app/session/game_context.h"
#include "app/shell/backend_context.h"
#include "backend/token_manager.h"
#include "backend/vrask_manager.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_loading.h"
#include "hud/widgets/widget_popup.h"
#include "hud/widgets/widget_tab_button.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

ChooseGameStageMenuView& ChooseGameStageMenuView::Create(GameMenuContext& context) {
    auto& view = OrvelView::Create<ChooseGameStageMenuView>(context.Canvas());
    view._context = &context;
    auto& popup = WidgetPopup::CreateClosable(view, "txt_chooseGameStageTitle", WidgetPopup::POPUP_SIZE_BIG);
    popup.SetContentStyle(WidgetPopup::PopupContentStyle());
    view._tabber = &popup.Add(OrvelTabber::Create(OrvelSettings::DefaultStyle(), Fixed(MenuConstants::ButtonHeight)));
    view._wheel = &popup.Add(WidgetLoading::Create(4));
    view._wheel->SetZOffset(-1);
    view.AskForGameStages();
    return view;
}

void ChooseGameStageMenuView::AskForGameStages() {
    _context->Game().Backend().VraskManager()->GetActiveGameStages(
        {*this,
         [this](const std::vector<GameStage>& stages) {
             _wheel->Destroy();
             AddGameStageButtons(stages);
         }},
        {*this, [this] { After(RealSeconds(5), [this] { AskForGameStages(); }); }});
}

OrvelScroller& ChooseGameStageMenuView::GetList(const std::string& gameMode) {
    OrvelScroller*& list = _scrollers[gameMode];
    if (list) return *list;
    auto& viewport = OrvelViewport::Create();
    list = &viewport.Add(OrvelScroller::Create(OrvelDirection::Vertical, 1));
    _tabber->AddTab(gameMode, WidgetTabButton::Create(nullptr, gameMode, "", MenuStyles::TextTab()), &viewport);
    return *list;
}

// Adds a button for each stage, in reverse order: the stage that needs the highest level is at the top.
void ChooseGameStageMenuView::AddGameStageButtons(const std::vector<GameStage>& stages) {
    GameContext& game = _context->Game();
    const GameDatabases& databases = game.Databases();
    std::map<OrvelScroller*, WidgetGameStageButton*> latest;
    for (const GameStage& record : stages) {
        const GameStageConfig* stage = databases.GameStageDB().Find(record.GameStageID);
        const GameModeConfig* mode = stage ? databases.GameModeDB().GetGameModeConfig(stage->GameModeID) : nullptr;
        if (!mode || mode->IsTutorial) continue;
        OrvelScroller& list = GetList(mode->ID);
        auto& button = list.Insert(
            0, WidgetGameStageButton::Create(_context->Canvas(), databases, *stage, record.Unlocked,
                                             [this](const GameStageConfig& chosen) { OnGameStageSelected(chosen); }));
        button.SetSize(Fixed(MenuConstants::BigButtonHeight));
        _gameStageButtons[stage->Id] = &button;
        if (record.Unlocked) latest[&list] = &button;
    }
    for (auto [list, button] : latest) list->ScrollTo(*button, OrvelScrollerScrollBehavior::Middle);
    _tabber->SelectTab(game.GameParameters().GameModeConfig.ID);

    auto update = [this](const std::string& stage, auto change) {
        if (auto found = _gameStageButtons.find(stage); found != _gameStageButtons.end()) change(*found->second);
    };
    game.Backend().Token()->GetGlobalStats(
        {*this,
         [update](const GlobalStatsResponse& stats) {
             for (const GameStageStats& stage : stats.StageStats)
                 update(stage.ID, [&](WidgetGameStageButton& button) { button.UpdateGameStageStats(stage); });
         }},
        {*this, [] { LogWarning("Failed to retrieve global stage stats"); }});
    game.Backend().VraskManager()->GetGameStageScores(
        {*this,
         [update](const std::vector<GameStageScore>& scores) {
             for (const GameStageScore& score : scores)
                 update(score.GameStageID, [&](WidgetGameStageButton& button) { button.UpdateGameStageScore(score); });
         }},
        {*this, [] { LogWarning("Failed to retrieve game stage scores"); }});
}

void ChooseGameStageMenuView::OnGameStageSelected(const GameStageConfig& stage) {
    if (!std::exchange(_gameStageButtonClicked, true)) _context->Game().ConnectToGameStage(stage.Id);
}

}
