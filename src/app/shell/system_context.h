// The part of a client that exists even while the player is in no room. It loads the game data, logs the player in and
// connects to rooms.
#pragma once

#include "app/boot/client_setup_info.h"
#include "backend/user.h"
#include "common/game_date_time.h"
#include "engine/component.h"
#include "model/connect_token.h"
#include "ui/orvel_canvas.h"

namespace tidewake {

enum class AuthError : int32_t;
class AnalyticsManager;
class RewardedAdManager;
class BackendContext;
class BootContext;
class GameDatabases;
class LoadingManager;
class LocalNotificationsManager;
class PushNotificationsManager;
class ServerInviteManager;
class SocialService;
class SystemMenuContext;
class UserContext;
struct BrinehallEvents;
struct Session;
struct SystemEvents;

class SystemContext : public Component, public IOrvelSystem {
public:
    SystemContext();
    ~SystemContext() override;
    // The user is the one who was logged in on this client last, or null.
    SystemContext& Setup(BootContext& bootContext, std::shared_ptr<User> user, ClientSetupInfo clientSetupInfo);

    SystemEvents& Events() const { return *_events; }
    class BrinehallEvents& BrinehallEvents() const { return *_brinehallEvents; }
    InputManager& Input() { return _input; }
    class AnalyticsManager& AnalyticsManager() const { return *_analyticsManager; }
    class SystemMenuContext& SystemMenuContext() const { return *_systemMenuContext; }
    OrvelCanvas& Canvas() const; // for the menus outside a game
    const GameDateTime& Time() const { return _time; }
    void SetDateTimeOffset(int64_t serverOffset) { _time.UpdateOffset(serverOffset); }
    Rect CameraRect() const { return _clientSetupInfo.GetCameraRect(); }
    void AddBackdrop(OrvelView& message) const; // adds a sea as background, unless a game is running
    bool IsDev() const;

    // Available once the game data is loaded
    const GameDatabases& Databases() const { return *_databases; }
    class LocalizationManager* LocalizationManager() override { return _localizationManager.get(); }
    PushNotificationsManager& PushNotifications() const { return *_pushNotifications; }
    class RewardedAdManager& RewardedAdManager() const { return *_rewardedAdManager; }
    LocalNotificationsManager& LocalNotifications() const { return *_localNotifications; }
    BackendContext& Backend() const { return *_backend; }
    class SocialService& SocialService() const;
    class AppleAuthentication& AppleAuthentication() const { return *_appleAuthentication; }
    class ServerInviteManager& ServerInviteManager() const { return *_serverInviteManager; }

    // Null until the player is logged in
    class UserContext* UserContext() const { return _userContext; }

    Event<>& ScreenSizeChangedEvent() override;

    // Each of these functions requests a token for a room. When the token arrives, a new session in that room replaces
    // the current one.
    void ConnectToBrinehallLatestPlayedGameStage();
    void ConnectToBrinehallRoom(const std::string& roomID, const std::string& friendUid = "");
    void ConnectToBrinehallGameStage(const std::string& gameStageId);
    void Reconnect();
    // Returns the id of the friend whom the player has followed into this room, but only on the first call. Afterwards,
    // and if there is no such friend, returns an empty text.
    std::string TakeFollowedFriend() { return std::exchange(_followedFriend, ""); }
    // True if this session may end soon: it is already ending, or a blocking request, such as for a token, is pending.
    bool MayLeaveSession() const;

    std::shared_ptr<User> GetLastLoggedInUser() const;
    const ClientSetupInfo& SetupInfo() const { return _clientSetupInfo; }
    void OnFatalError();          // restarts all clients in this process
    void RebootWithCurrentUser(); // restarts this client
    void LoadDevContext(bool forceConnectionMenu);
    void Logout();

private:
    void OnDatabaseLoaded(std::shared_ptr<User> user, std::shared_ptr<const GameDatabases> databases);
    void ShowWait(); // shows a wait screen until EndWait() is called
    void EndWait();
    void Login();
    void ShowRegistrationMenu();
    void OnLoginFailed(AuthError error);
    void OnUserLoggedIn(const std::shared_ptr<User>& user, const std::shared_ptr<const Session>& session);
    void AskForPlayerName(const std::shared_ptr<const Session>& session);
    void ConnectToBrinehallFirstConnection();
    bool MaybeConnectToInvitedServer();
    void BrinehallConnect(const SecureTokenServerResponse& token);

    BootContext* _bootContext = nullptr;
    ClientSetupInfo _clientSetupInfo;
    std::unique_ptr<SystemEvents> _events;
    std::unique_ptr<class BrinehallEvents> _brinehallEvents;
    InputManager _input;
    class AnalyticsManager* _analyticsManager = nullptr;
    class SystemMenuContext* _systemMenuContext = nullptr;
    class AppleAuthentication* _appleAuthentication = nullptr;
    LoadingManager* _loadingManager = nullptr;
    GameDateTime _time;
    std::shared_ptr<const GameDatabases> _databases;
    std::unique_ptr<class LocalizationManager> _localizationManager;
    class RewardedAdManager* _rewardedAdManager = nullptr;
    PushNotificationsManager* _pushNotifications = nullptr;
    LocalNotificationsManager* _localNotifications = nullptr;
    BackendContext* _backend = nullptr;
    class ServerInviteManager* _serverInviteManager = nullptr;
    class UserContext* _userContext = nullptr;
    Weak<OrvelView> _wait;
    std::string _followedFriend;
    std::string _userNameSuggestion; // the name from the sign-in, or the last one that the player has entered
};

}
