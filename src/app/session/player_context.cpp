#include "app/session/player_context.h"

#include "app/session/game_context.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "protocol/session_messages.h"
#include "tutorial/player_tutorial_manager.h"

namespace tidewake {

class PlayerGoodsManager {};
class PlayerBaitManager {};
class PlayerFishBook {};
class PlayerLevelManager {};
class PlayerMicroCollection {};

PlayerContext::PlayerContext() = default;
PlayerContext::~PlayerContext() = default;

// The order is a contract: each step may use what the earlier ones made.
PlayerContext& PlayerContext::Setup(GameContext& gameContext, const GameDatabases& databases,
                                    const GameDateTime& time) {
    _gameContext = &gameContext;
    _tutorialManager = std::make_unique<PlayerTutorialManager>(gameContext.GameParameters().GameModeConfig);
    return *this;
}

void PlayerContext::SetFisherPower(int fisherPower) {
    _fisherPower = fisherPower;
    _events.FisherPowerChangedEvent.Raise(fisherPower);
}

bool PlayerContext::IsVIP(std::string_view gameModeID) const { return false; }

void PlayerContext::OnClientInfoUpdate(const NetworkMessageClientInfoUpdate& message) {
    if (message.ClientID != _gameContext->ClientId()) return;
    SetFisherPower(message.Config.FisherPower);
    _tutorialManager->UpdateStates(message.Config.TutorialStates);
}

}
