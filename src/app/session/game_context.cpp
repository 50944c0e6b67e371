#include "app/session/game_context.h"

#include "accounts_services/analytics/game_analytics_listener.h"
#include "accounts_services/friends/social_manager.h"
#include "app/session/client_context.h"
#include "app/session/entities/client_input_monitor.h"
#include "app/session/entities/decorator_manager.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/session/game_features.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "app/session/player_occupation_manager.h"
#include "app/shell/backend_context.h"
#include "app/shell/system_context.h"
#include "common/input_manager.h"
#include "economy/activities/activity_manager.h"
#include "economy/leaderboards/leaderboard_manager.h"
#include "economy/missions/mission_manager.h"
#include "economy/promos/scheduled_promo_manager.h"
#include "economy/reward_queue/reward_manager.h"
#include "fishing/effects/game_special_fx_manager.h"
#include "fishing/effects/game_vibration_manager.h"
#include "fishing/effects/kit_special_fx_manager.h"
#include "fishing/effects/line_rings_fx.h"
#include "fishing/effects/own_fight_fx.h"
#include "fishing/fish_book/player_fish_book.h"
#include "fishing/gear/kit_manager.h"
#include "fishing/sea_layers.h"
#include "fishing/sounds/game_music_manager.h"
#include "fishing/sounds/game_sound_fx_manager.h"
#include "fishing/world/world.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/chat/chat_manager.h"
#include "hud/menu/game_menu_context.h"
#include "tutorial/game_mode_tutorial_manager.h"
#include "tutorial/tutorial_menu_context.h"
#include "ui/orvel_settings.h"

namespace tidewake {

static const TutorialGates NOTHING_FORBIDDEN; // used until the tutorials are created

GameContext::GameContext() : _tutorialGates(&NOTHING_FORBIDDEN) {}
GameContext::~GameContext() = default;

// The order matters: each step may use what the earlier ones have created.
GameContext& GameContext::Setup(class SystemContext& systemContext, class ClientContext& clientContext,
                                std::shared_ptr<const struct GameParameters> gameParameters) {
    _systemContext = &systemContext;
    _clientContext = &clientContext;
    _gameParameters = std::move(gameParameters);
    SeaLayer::Setup(Object().Add<PhysicsWorld>());
    _kitManager = std::make_unique<class KitManager>(ClientId(), clientContext, Databases());
    _features = std::make_unique<GameFeatures>(_gameParameters->GameModeConfig, Backend().CurrentUser());
    _inputHandler =
        &systemContext.Input().CreateInputHandler(Object(), int(OrvelSettings::UIInputPriority::Default), true);
    _entityManager = &NewChild<class EntityManager>(*this).Setup(*this);
    _decoratorManager = &NewChild<class DecoratorManager>(*this).Setup(*this, *_entityManager);
    _player = &NewChild<PlayerContext>(*this).Setup(*this, Databases(), Time());
    CreateCamera();
    _world = &NewChild<class World>(*this).Setup(_entityManager->Events(), *_gameParameters, *_gameCamera);
    clientContext.SendMeteoStatusRequest();
    _inputMonitor = &Object().Add<ClientInputMonitor>().Setup(*_inputHandler, _gameCamera->Camera());
    _gameplayManager = &NewChild<class GameplayManager>(*this).Setup(*this);
    _activityManager = &NewChild<class ActivityManager>(*this).Setup(*this);
    _leaderboardManager =
        &NewChild<class LeaderboardManager>(*this).Setup(PlayerUID(), *Backend().RankingManager(), SocialManager());
    _chatManager = std::make_unique<class ChatManager>(clientContext, Databases().ChatDB(), Localization());
    _missionManager = std::make_unique<class MissionManager>(clientContext, Databases().MissionDB());
    _rewardManager = &NewChild<class RewardManager>(*this).Setup(*this);
    _scheduledPromoManager = std::make_unique<class ScheduledPromoManager>(
        Databases().ScheduledPromoDB(), _gameParameters->GameModeConfig.ID, _player->LevelManager());
    EntityEvents& entityEvents = _entityManager->Events();
    const SpecialFXBank& effects = SpecialFXBank::Instance();
    _gameFXManager = &NewChild<GameSpecialFXManager>(*this).Setup(effects, *_gameCamera, entityEvents);
    NewChild<GameSoundFXManager>(*this).Setup(systemContext, entityEvents);
    _vibrationManager = &NewChild<GameVibrationManager>(*this).Setup(*this, entityEvents);
    NewChild<OwnFightFX>(*this).Setup(effects, *_gameCamera, _world->Water(), entityEvents);
    NewChild<LineRingsFX>(*this).Setup(*this, effects);
    NewChild<KitSpecialFXManager>(*this).Setup(effects, entityEvents, *_kitManager);
    _gameMenuContext = &Object().Add<class GameMenuContext>().Setup(systemContext, *this, *_inputHandler);
    _tutorialGates = &_gameMenuContext->Tutorial();
    _gameMenuContext->Events.GameReadyEvent.Raise(*_gameParameters);
    _musicManager = &NewChild<GameMusicManager>(*this).Setup(*this, systemContext.Events(), _gameMenuContext->Events);
    NewChild<GameAnalyticsListener>(*this).Setup(*this, *_gameMenuContext, systemContext.AnalyticsManager());
    NewChild<PlayerOccupationManager>(*this).Setup(*this);
    if (_gameParameters->GameModeConfig.IsTutorial) Object().Add<GameModeTutorialManager>().Setup(*this);
    _kitManager->Events().KitLoadoutReceivedEvent.Join(*this, &GameContext::OnKitLoadoutReceived);
    return *this;
}

void GameContext::CreateCamera() {
    float width = _gameParameters->Width, height = _gameParameters->Height;
    _gameCamera = &NewChild<GameCameraController>(*this).Setup(_systemContext, _systemContext->CameraRect(),
                                                               {-width / 2, -height / 2, width, height});
    _gameCamera->Camera().Lit = _entityManager->Object();
}

const std::string& GameContext::PlayerUID() const { return Backend().CurrentUser()->Uid; }
uint64_t GameContext::ClientId() const { return _clientContext->ClientId(); }
LocalizationManager& GameContext::Localization() const { return *_systemContext->LocalizationManager(); }
BackendContext& GameContext::Backend() const { return _systemContext->Backend(); }
const GameDatabases& GameContext::Databases() const { return _systemContext->Databases(); }
const GameDateTime& GameContext::Time() const { return _systemContext->Time(); }
LocalNotificationsManager& GameContext::LocalNotifications() const { return _systemContext->LocalNotifications(); }
PushNotificationsManager& GameContext::PushNotifications() const { return _systemContext->PushNotifications(); }
SocialManager& GameContext::SocialManager() const { return *Backend().SocialManager(); }
UserContext* GameContext::UserContext() const { return _systemContext->UserContext(); }

bool GameContext::IsVIP() const { return _player->IsVIP(_gameParameters->GameStageConfig.GameModeID); }
// With several clients on one screen, true if the mouse is over this client. A single client always gets the input,
// even if the mouse is outside the window.
bool GameContext::IsMouseInWorldLimits() const {
    return _systemContext->SetupInfo().ClientCount == 1 ||
           _gameCamera->IsMouseInCameraLimits(DeviceInput::MousePosition());
}

void GameContext::RequestFishBook() {
    if (_player->FishBook().IsDirty()) _clientContext->SendRequestFishBook();
}

// The player's avatar shows the equipped fisher and hat, so it changes with the loadout.
void GameContext::OnKitLoadoutReceived(const KitLoadout& kitLoadout) {
    if (kitLoadout.ClientID() != ClientId()) return;
    LoadoutConfigs gear = kitLoadout.Configs();
    const GearConfig* frame = Databases().GearDB().GetDefaultConfig(GoodsType::AvatarFrame);
    auto id = [](const GearConfig* config) { return config ? config->HashedId() : uint16_t(0); };
    Backend().ChangeAvatar(
        UserExtension::BuildAvatarId(id(gear[GoodsType::Fisher]), id(gear[GoodsType::Hat]), id(frame)), {}, {});
}

void GameContext::ConnectToRoom(const std::string& roomID, const std::string& friendUid) {
    _systemContext->ConnectToBrinehallRoom(roomID, friendUid);
}
void GameContext::ConnectToGameStage(const std::string& gameStageId) {
    _systemContext->ConnectToBrinehallGameStage(gameStageId);
}
void GameContext::Reconnect() { _systemContext->Reconnect(); }
void GameContext::Logout() { _systemContext->Logout(); }

}
