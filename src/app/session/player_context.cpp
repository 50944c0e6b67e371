#include "app/session/player_context.h"

#include "accounts_services/prompts/push_permission.h"
#include "accounts_services/prompts/tracking_permission.h"
#include "app/session/game_context.h"
#include "economy/chests/player_chest_slots_manager.h"
#include "economy/goods/player_bait_manager.h"
#include "economy/goods/player_loot_manager.h"
#include "economy/goods/player_power_up_manager.h"
#include "economy/levels/player_level_manager.h"
#include "economy/shop/player_shop_manager.h"
#include "engine/scene_object.h"
#include "fishing/fish_book/player_micro_collection.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "protocol/session_messages.h"
#include "tutorial/player_tutorial_manager.h"

namespace tidewake {

PlayerContext::PlayerContext() = default;
PlayerContext::~PlayerContext() = default;

// The order matters: each step may use what the earlier ones have created.
PlayerContext& PlayerContext::Setup(GameContext& gameContext, const GameDatabases& databases,
                                    const GameDateTime& time) {
    _gameContext = &gameContext;
    const GameStageConfig& stage = gameContext.GameParameters().GameStageConfig;
    const GameModeConfig& mode = gameContext.GameParameters().GameModeConfig;
    _goodsManager = std::make_unique<PlayerGoodsManager>();
    _baitManager = std::make_unique<PlayerBaitManager>(databases.BaitDB(), *_goodsManager, gameContext.EntityManager());
    _fishBook = std::make_unique<PlayerFishBook>(databases.FishDB(), databases.FishUpgradeDB());
    _lootManager = std::make_unique<PlayerLootManager>(databases.LootDB(), *_goodsManager);
    _levelManager = std::make_unique<PlayerLevelManager>(stage.GameModeID, databases.PlayerLevelDB());
    _idfaPermissionManager = std::make_unique<PlayerIDFAPermissionManager>();
    _microCollection = std::make_unique<PlayerMicroCollection>(databases.MicroCollectionRewardsDB(), databases.FishDB(),
                                                               databases.FishFilterDB(), *_fishBook, stage.FishFilterID,
                                                               mode.IsTutorial);
    _powerUpManager = std::make_unique<PlayerPowerUpManager>(databases.PowerUpDB(), *_goodsManager);
    _shopManager = &NewChild<PlayerShopManager>(*this).Setup(gameContext);
    _tutorialManager = std::make_unique<PlayerTutorialManager>(mode);
    _chestSlotsManager = &NewChild<PlayerChestSlotsManager>(*this).Setup(gameContext);
    _notificationsManager = &NewChild<PlayerNotificationsManager>(*this).Setup(gameContext.PushNotifications());
    return *this;
}

void PlayerContext::SetFisherPower(int fisherPower) {
    _fisherPower = fisherPower;
    _events.FisherPowerChangedEvent.Raise(fisherPower);
}

bool PlayerContext::IsVIP(std::string_view gameModeID) const {
    return GameModeDatabase::IsVIP(gameModeID, _goodsManager->Granted());
}

void PlayerContext::OnClientInfoUpdate(const NetworkMessageClientInfoUpdate& message) {
    if (message.ClientID != _gameContext->ClientId()) return;
    _levelManager->Sync(message.Config.XP);
    SetFisherPower(message.Config.FisherPower);
    _baitManager->SetBaitMultiplier(message.Config.BaitMultiplier);
    _tutorialManager->UpdateStates(message.Config.TutorialStates);
}

}
