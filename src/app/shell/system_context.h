// Everything that one client of the application has for as long as it runs: it finds the game data, logs the player in
// and leads into rooms.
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
    // The user is the one this client had last, if any.
    SystemContext& Setup(BootContext& bootContext, std::shared_ptr<User> user, ClientSetupInfo clientSetupInfo);

    SystemEvents& Events() const { return *_events; }
    class BrinehallEvents& BrinehallEvents() const { return *_brinehallEvents; }
    InputManager& Input() { return _input; }
    class AnalyticsManager& AnalyticsManager() const { return *_analyticsManager; }
    class SystemMenuContext& SystemMenuContext() const { return *_systemMenuContext; }
    OrvelCanvas& Canvas() const; // of the system's menus
    const GameDateTime& Time() const { return _time; }
    void SetDateTimeOffset(int64_t serverOffset) { _time.UpdateOffset(serverOffset); }
    Rect CameraRect() const { return _clientSetupInfo.GetCameraRect(); }
    void AddBackdrop(OrvelView& message) const; // the sea, where no game lies behind it
    bool IsDev() const;

    // Once the game data is there
    const GameDatabases& Databases() const { return *_databases; }
    class LocalizationManager* LocalizationManager() override { return _localizationManager.get(); }
    PushNotificationsManager& PushNotifications() const { return *_pushNotifications; }
    class RewardedAdManager& RewardedAdManager() const { return *_rewardedAdManager; }
    LocalNotificationsManager& LocalNotifications() const { return *_localNotifications; }
    BackendContext& Backend() const { return *_backend; }
    class SocialService& SocialService() const;
    class AppleAuthentication& AppleAuthentication() const { return *_appleAuthentication; }
    class ServerInviteManager& ServerInviteManager() const { return *_serverInviteManager; }

    // Once the player is logged in
    class UserContext* UserContext() const { return _userContext; }

    Event<>& ScreenSizeChangedEvent() override;

    // Each asks for a token and, with it, loads a new session in place of the current one.
    void ConnectToBrinehallLatestPlayedGameStage();
    void ConnectToBrinehallRoom(const std::string& roomID, const std::string& friendUid = "");
    void ConnectToBrinehallGameStage(const std::string& gameStageId);
    void Reconnect();
    // Into a room; the next session looks once whether he is there.
    std::string TakeFollowedFriend() { return std::exchange(_followedFriend, ""); }
    bool MayLeaveSession() const; // from the question for a token on; also while another answer is waited for

    std::shared_ptr<User> GetLastLoggedInUser() const;
    const ClientSetupInfo& SetupInfo() const { return _clientSetupInfo; }
    void OnFatalError();          // the whole application starts again
    void RebootWithCurrentUser(); // this client starts again
    void LoadDevContext(bool forceConnectionMenu);
    void Logout();

private:
    void OnDatabaseLoaded(std::shared_ptr<User> user, std::shared_ptr<const GameDatabases> databases);
    void ShowWait(); // until the login, or until the player has to do something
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
    std::string _userNameSuggestion; // from the sign-in, or what the player has entered
};

}
