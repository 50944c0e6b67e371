#include "tutorial/game_mode_tutorial_manager.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/entities/entity_messages.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "economy/missions/mission_menu.h"
#include "fishing/boat/boat_entity.h"
#include "gamedata/game_databases.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "hud/stages/new_location_unlocked_view.h"
#include "tutorial/player_tutorial_manager.h"

namespace tidewake {

GameModeTutorialManager& GameModeTutorialManager::Setup(GameContext& gameContext) {
    _gameContext = &gameContext;
    MissionManager& missions = gameContext.MissionManager();
    missions.MissionsUpdatedEvent.Join(*this, [this, &missions](const std::vector<Mission*>&) {
        _tutorialMission = missions.Get(CRC::CRC16(MissionDatabase::TutorialMissionId));
        if (!_tutorialMission) return;
        MaybeAddHudMission();
        CheckLocation();
    });
    gameContext.Player().TutorialManager().Events().TutorialStatesChangedEvent.Join(
        *this, &GameModeTutorialManager::MaybeAddHudMission);
    gameContext.EntityManager().Events().EntityMessageEvent.Join(*this, [&missions](const EntityMessage& message) {
        auto* caught = message.As<EMFishCollected>();
        if (caught && caught->Boat->IsMaster()) missions.Sync(); // shows the mission's progress at once
    });
    missions.Sync();
    return *this;
}

void GameModeTutorialManager::CheckLocation() {
    if (!_tutorialMission->IsMaxed() || _isOpen) return;
    const GameStageConfig* next = _gameContext->Databases().GameStageDB().GetFirstAdventureGameStage();
    if (!next) return LogError("Failed to retrieve adventure first game stage");
    _isOpen = true;
    NewLocationUnlockedView::ShowWhenReady(_gameContext->GameMenuContext(), *next);
}

void GameModeTutorialManager::MaybeAddHudMission() {
    OrvelPivot* place = _gameContext->GameMenuContext().HudView().MissionPivot;
    if (_missionHud || !place || !_tutorialMission ||
        !_gameContext->Player().TutorialManager().IsCompleted(TutorialID::ReelInReminder))
        return;
    _missionHud = &place->Add(MissionBoxWidget::Create(_gameContext->GameMenuContext(), *_tutorialMission));
    _missionHud->ShowRedeemPointer();
}

}
