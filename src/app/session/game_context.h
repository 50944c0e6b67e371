// One game in a room: creates the managers of the game and gives each of them access to the others.
#pragma once

#include "engine/component.h"

namespace tidewake {

class ActivityManager;
class BackendContext;
class ChatManager;
class ClientContext;
class ClientInputMonitor;
class DecoratorManager;
class EntityManager;
class GameCameraController;
class GameDatabases;
class GameDateTime;
class GameFeatures;
class GameMenuContext;
class GameMusicManager;
class GameSpecialFXManager;
class GameVibrationManager;
class GameplayManager;
class InputHandler;
class KitLoadout;
class KitManager;
class LeaderboardManager;
class LocalNotificationsManager;
class LocalizationManager;
class MissionManager;
class PlayerContext;
class PushNotificationsManager;
class RewardManager;
class ScheduledPromoManager;
class SocialManager;
class SystemContext;
class TutorialGates;
class UserContext;
class World;
struct GameParameters;

class GameContext : public Component {
public:
    GameContext();
    ~GameContext() override;
    GameContext& Setup(SystemContext& systemContext, ClientContext& clientContext,
                       std::shared_ptr<const GameParameters> gameParameters);

    // The parts of the game, in the order in which they are created
    class ClientContext& ClientContext() const { return *_clientContext; }
    const struct GameParameters& GameParameters() const { return *_gameParameters; }
    class KitManager& KitManager() const { return *_kitManager; }
    GameFeatures& Features() const { return *_features; }
    class InputHandler& InputHandler() const { return *_inputHandler; }
    class EntityManager& EntityManager() const { return *_entityManager; }
    class DecoratorManager& DecoratorManager() const { return *_decoratorManager; }
    PlayerContext& Player() const { return *_player; }
    GameCameraController& GameCamera() const { return *_gameCamera; }
    class World& World() const { return *_world; }
    ClientInputMonitor& InputMonitor() const { return *_inputMonitor; }
    class GameplayManager& GameplayManager() const { return *_gameplayManager; }
    class ActivityManager& ActivityManager() const { return *_activityManager; }
    class LeaderboardManager& LeaderboardManager() const { return *_leaderboardManager; }
    class ChatManager& ChatManager() const { return *_chatManager; }
    class MissionManager& MissionManager() const { return *_missionManager; }
    class RewardManager& RewardManager() const { return *_rewardManager; }
    class ScheduledPromoManager& ScheduledPromoManager() const { return *_scheduledPromoManager; }
    GameSpecialFXManager& GameFXManager() const { return *_gameFXManager; }
    GameVibrationManager& VibrationManager() const { return *_vibrationManager; }
    const class TutorialGates& TutorialGates() const { return *_tutorialGates; }
    class GameMenuContext& GameMenuContext() const { return *_gameMenuContext; }
    GameMusicManager& MusicManager() const { return *_musicManager; }

    // This player's ids, and the parts of the application that the game uses. These parts outlive the game.
    class SystemContext& System() const { return *_systemContext; }
    const std::string& PlayerUID() const;
    uint64_t ClientId() const;
    LocalizationManager& Localization() const;
    BackendContext& Backend() const;
    const GameDatabases& Databases() const;
    const GameDateTime& Time() const; // the server's clock
    LocalNotificationsManager& LocalNotifications() const;
    PushNotificationsManager& PushNotifications() const;
    class SocialManager& SocialManager() const;
    class UserContext* UserContext() const;

    bool IsVIP() const;
    bool IsMouseInWorldLimits() const;
    void RequestFishBook(); // does nothing if the local copy is up to date
    void ConnectToRoom(const std::string& roomID, const std::string& friendUid = "");
    void ConnectToGameStage(const std::string& gameStageId);
    void Reconnect();
    void Logout();

private:
    void CreateCamera();
    void OnKitLoadoutReceived(const KitLoadout& kitLoadout);

    class SystemContext* _systemContext = nullptr;
    class ClientContext* _clientContext = nullptr;
    std::shared_ptr<const struct GameParameters> _gameParameters;
    std::unique_ptr<class KitManager> _kitManager;
    std::unique_ptr<GameFeatures> _features;
    class InputHandler* _inputHandler = nullptr;
    class EntityManager* _entityManager = nullptr;
    class DecoratorManager* _decoratorManager = nullptr;
    PlayerContext* _player = nullptr;
    GameCameraController* _gameCamera = nullptr;
    class World* _world = nullptr;
    ClientInputMonitor* _inputMonitor = nullptr;
    class GameplayManager* _gameplayManager = nullptr;
    class ActivityManager* _activityManager = nullptr;
    class LeaderboardManager* _leaderboardManager = nullptr;
    std::unique_ptr<class ChatManager> _chatManager;
    std::unique_ptr<class MissionManager> _missionManager;
    class RewardManager* _rewardManager = nullptr;
    std::unique_ptr<class ScheduledPromoManager> _scheduledPromoManager;
    GameSpecialFXManager* _gameFXManager = nullptr;
    GameVibrationManager* _vibrationManager = nullptr;
    const class TutorialGates* _tutorialGates;
    class GameMenuContext* _gameMenuContext = nullptr;
    GameMusicManager* _musicManager = nullptr;
};

}
