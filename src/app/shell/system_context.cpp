#include "app/shell/system_context.h"

#include "accounts_services/ads/rewarded_ad_manager.h"
#include "accounts_services/analytics/analytics_listener.h"
#include "accounts_services/analytics/analytics_manager.h"
#include "accounts_services/sign_in/player_name_menu.h"
#include "accounts_services/sign_in/registration_menu.h"
#include "accounts_services/sign_in/registration_styles.h"
#include "accounts_services/sign_in/user_credentials_store.h"
#include "app/boot/boot_context.h"
#include "app/boot/dev_context.h"
#include "app/notices/app_notification_scheduler.h"
#include "app/notices/push_notifications_manager.h"
#include "app/notices/server_invite_manager.h"
#include "app/session/client_context.h"
#include "app/shell/backend_context.h"
#include "app/shell/load_config_game.h"
#include "app/shell/loading_manager.h"
#include "app/shell/screen_size_monitor.h"
#include "app/shell/system_events.h"
#include "app/shell/system_menu_context.h"
#include "app/shell/user_context.h"
#include "backend/cloud/cloud_auth_helper.h"
#include "backend/social/apple_authentication.h"
#include "backend/token_manager.h"
#include "common/device_util.h"
#include "engine/device/crash_report.h"
#include "gamedata/database_loader.h"
#include "hud/widgets/popups.h"

namespace tidewake {

SystemContext::SystemContext() = default;
SystemContext::~SystemContext() = default;

// The order matters: each step may use what the earlier ones have created.
SystemContext& SystemContext::Setup(BootContext& bootContext, std::shared_ptr<User> user,
                                    ClientSetupInfo clientSetupInfo) {
    _bootContext = &bootContext;
    _clientSetupInfo = std::move(clientSetupInfo);
    _input.Part = CameraRect();
    _events = std::make_unique<SystemEvents>();
    _brinehallEvents = std::make_unique<class BrinehallEvents>();
    _analyticsManager = &NewChild<class AnalyticsManager>(*this);
    _appleAuthentication = &NewChild<class AppleAuthentication>(*this).Setup();
    _systemMenuContext = &Object().Add<class SystemMenuContext>();
    _systemMenuContext->Setup(*this, _clientSetupInfo);
    _loadingManager = &NewChild<LoadingManager>(*this).Setup(*this);
    NewChild<ScreenSizeMonitor>(*this).Setup(*_events);
    ShowWait();
    Scene().PauseEvent.Join(*this, [this] { _events->SystemPauseEvent.Raise(); });
    Scene().ResumeEvent.Join(*this, [this] { _events->SystemResumeEvent.Raise(); });

    NewChild<DatabaseLoader>(*this)
        .Setup(BackendManager::BaseURL(_clientSetupInfo.IronquayHost, "static"))
        .LoadGameDatabases([this, user](std::shared_ptr<const GameDatabases> databases) {
            OnDatabaseLoaded(user, std::move(databases));
        });
    return *this;
}

void SystemContext::OnDatabaseLoaded(std::shared_ptr<User> user, std::shared_ptr<const GameDatabases> databases) {
    _databases = std::move(databases);
    _rewardedAdManager = &NewChild<class RewardedAdManager>(*this).Setup(*this, _databases->AdPlacementDB());
    _localizationManager = std::make_unique<class LocalizationManager>(&_databases->StringDB());
    if (user && CloudAuthHelper::IsSignedIn()) // so that texts before the login are already in the player's language
        _localizationManager->SetLanguage(PlayerProfile::Load(user->Uid).Options.Language);
    _events->LanguageChangedEvent.Join(*_localizationManager, &LocalizationManager::SetLanguage);
    _events->UserContextChangedEvent.Join(*_localizationManager, [this](class UserContext& userContext) {
        _localizationManager->SetLanguage(userContext.OptionsManager().Language());
    });
    _pushNotifications = &NewChild<PushNotificationsManager>(*this);
    _localNotifications = &NewChild<LocalNotificationsManager>(*this).Setup(*_localizationManager, _time, *_events);

    std::vector<std::string> notchModels(1);
    for (char c : _databases->KeyValueDB().Get(KeyValue::NotchPhoneModelNames, ""))
        c == '\\' ? void(notchModels.emplace_back()) : notchModels.back().push_back(c);
    DeviceUtil::AddNotchDevices(notchModels);

    _backend = &NewChild<BackendContext>(*this).Setup(*this, _clientSetupInfo.IronquayHost, std::move(user),
                                                      _bootContext->SocialService(), _bootContext->DeepLinkManager());
    _pushNotifications->Connect(PushAPI(_backend->Manager()));
    _analyticsManager->Connect(AnalyticsAPI(_backend->Manager()));
    _backend->Events().UserLoggedInEvent.Join(*this, &SystemContext::OnUserLoggedIn);
    NewChild<AnalyticsListener>(*this).Setup(*_analyticsManager, _backend->Manager(), *_brinehallEvents);
    _serverInviteManager =
        &NewChild<class ServerInviteManager>(*this).Setup(_bootContext->DeepLinkManager(), *_pushNotifications);
    // Close the first wait screen, which has no text. Login() shows a new one with a text.
    EndWait();
    Login();
}

bool SystemContext::IsDev() const { return DevContext::IsDev(); }
OrvelCanvas& SystemContext::Canvas() const { return _systemMenuContext->Canvas(); }
class SocialService& SystemContext::SocialService() const { return _bootContext->SocialService(); }
Event<>& SystemContext::ScreenSizeChangedEvent() { return _events->ScreenSizeChangedEvent; }

void SystemContext::AddBackdrop(OrvelView& message) const {
    auto* client = Object().GetBelow<ClientContext>();
    if (!client || !client->IsReady()) RegistrationLook::AddBackdrop(message);
}

void SystemContext::ShowWait() {
    if (_wait.Live()) return;
    _wait = BlockingView::Create(Canvas(), _localizationManager ? "Settin' sail" : ""); // texts may not be loaded yet
    Canvas().Push(*_wait);
}

void SystemContext::EndWait() {
    if (_wait.Live()) Canvas().Close(*_wait);
    _wait = nullptr;
}

void SystemContext::Login() {
    ShowWait();
    // All clients of a development run share one CloudAuthService, which remembers only one account. So each client
    // stores the session of its own login, and continues that session here.
    if (IsDev()) {
        auto credentials = UserCredentialsStore::Load(_clientSetupInfo);
        if (credentials.User && !credentials.User->Uid.empty() && credentials.Session) {
            EndWait();
            return _backend->DoLoginWithUserAndSession(std::make_shared<User>(*credentials.User),
                                                       std::make_shared<const Session>(*credentials.Session));
        }
        // Each of the other clients needs its own player, so don't reuse the first client's sign-in.
        if (_clientSetupInfo.ClientIndex > 0) return ShowRegistrationMenu();
    }
    if (!CloudAuthHelper::IsSignedIn()) return ShowRegistrationMenu();
    CloudAuthHelper::RetrieveAuthToken({*this,
                                        [this](const std::string& token, const std::string&) {
                                            _backend->DoLogin(token);
                                            // Keep this wait screen until the next frame. By then, BackendContext shows
                                            // its own.
                                            After(NextFrame(), [this] { EndWait(); });
                                        }},
                                       {*this, &SystemContext::OnLoginFailed});
}

void SystemContext::ShowRegistrationMenu() {
    EndWait();
    Object().Add<RegistrationMenuController>().Setup(
        *_systemMenuContext, *this, [this](const std::string& identityToken, const std::string& userName) {
            _userNameSuggestion = userName;
            _backend->DoLogin(identityToken);
        });
}

void SystemContext::OnLoginFailed(AuthError error) {
    if (error == AuthError::NoSignedInUser || error == AuthError::InvalidUserToken) return ShowRegistrationMenu();
    EndWait();
    auto& popup =
        MessagePopup::Create(Canvas(), "txt_errorCloudAuthConnectionTitle", "txt_errorCloudAuthConnectionDesc");
    AddBackdrop(popup);
    popup.Popup().AddButton("txt_errorCloudAuthConnectionRetryButton", [this, &popup] {
        Canvas().Close(popup);
        Login();
    });
    Canvas().Push(popup);
}

void SystemContext::OnUserLoggedIn(const std::shared_ptr<User>& user, const std::shared_ptr<const Session>& session) {
    // In development runs, all clients share one sign-in. Sign out, so that no other client logs in as the same player.
    if (IsDev()) CloudAuthHelper::SignOut();
    if (!Object().Get<AppNotificationScheduler>())
        Object().Add<AppNotificationScheduler>().Setup(*_localNotifications, _time);
    UserCredentialsStore::SetCredentials(_clientSetupInfo, *user, session.get());
    CrashReport::SetUserID(user->Uid);
    // If the player logs in again, a new user context replaces the old one, and loads the player's saved settings.
    if (_userContext) _userContext->Destroy();
    _userContext = &Object().Add<class UserContext>().Setup(*this, session->Uid);
    _events->UserContextChangedEvent.Raise(*_userContext);
    if (user->PlayerName.empty())
        AskForPlayerName(session);
    else
        ConnectToBrinehallFirstConnection();
}

void SystemContext::AskForPlayerName(const std::shared_ptr<const Session>& session) {
    auto onNameEntered = [this, session](const std::string& name) {
        ShowWait();
        _userNameSuggestion = name; // suggested again if this attempt fails
        _backend->ChangeName(name,
                             {*this,
                              [this, session](const std::shared_ptr<User>& user) {
                                  UserCredentialsStore::SetCredentials(_clientSetupInfo, *user, session.get());
                                  ConnectToBrinehallFirstConnection();
                                  // Keep this wait screen until the next frame. By then, BackendContext shows its own.
                                  After(NextFrame(), [this] { EndWait(); });
                              }},
                             {*this, [this] { OnLoginFailed(AuthError::Failure); }});
    };
    Object().Add<RegistrationChoosePlayerNameMenuController>().Setup(*_systemMenuContext, _databases->PlayerNameDB(),
                                                                     _userNameSuggestion, onNameEntered);
}

// When the program starts, the player follows a waiting invitation at once. After a reconnect, the player returns to
// the last stage, where the game asks whether to follow the invitation.
void SystemContext::ConnectToBrinehallFirstConnection() {
    bool isBack = std::exchange(_bootContext->DevContext().HasPlayed, true);
    if (isBack || !MaybeConnectToInvitedServer()) ConnectToBrinehallLatestPlayedGameStage();
}

bool SystemContext::MaybeConnectToInvitedServer() {
    const auto& invitation = _serverInviteManager->Invitation();
    if (!invitation) return false;
    if (!invitation->JoinRoomId.empty()) {
        ConnectToBrinehallRoom(invitation->JoinRoomId);
    } else if (!invitation->JoinGameStageId.empty()) {
        ConnectToBrinehallGameStage(invitation->JoinGameStageId);
    } else {
        LogWarning("ServerInvitation wasn't null and didn't had any valid server id to join");
        return false;
    }
    _serverInviteManager->ClearInvitation(); // right away, so that an unreachable room can't block every start
    return true;
}

void SystemContext::ConnectToBrinehallLatestPlayedGameStage() {
    _backend->Token()->GetConnectionTokenForLatestPlayed({*this, &SystemContext::BrinehallConnect});
}
void SystemContext::ConnectToBrinehallRoom(const std::string& roomID, const std::string& friendUid) {
    // An invitation may contain the inviting player's id instead of a room's id.
    _followedFriend = friendUid.empty() ? roomID : friendUid;
    _backend->Token()->GetConnectionTokenForRoom(roomID, {*this, &SystemContext::BrinehallConnect});
}
void SystemContext::ConnectToBrinehallGameStage(const std::string& gameStageId) {
    _backend->Token()->GetConnectionTokenForGameStage(gameStageId, {*this, &SystemContext::BrinehallConnect});
}
void SystemContext::Reconnect() { _backend->Token()->ReconnectToLastRoom({*this, &SystemContext::BrinehallConnect}); }

bool SystemContext::MayLeaveSession() const {
    return _loadingManager->IsEndingGame() || _backend->Manager().GetLiveRequestCount(RequestPriority::Blocking) > 0;
}

void SystemContext::BrinehallConnect(const SecureTokenServerResponse& token) {
    _loadingManager->Load(std::make_unique<LoadConfigGame>(*this, token));
}

std::shared_ptr<User> SystemContext::GetLastLoggedInUser() const {
    return UserCredentialsStore::GetUser(_clientSetupInfo);
}
void SystemContext::OnFatalError() { _bootContext->OnGameFatalError(); }
void SystemContext::RebootWithCurrentUser() { _bootContext->Reboot(_backend->CurrentUser(), _clientSetupInfo); }
void SystemContext::LoadDevContext(bool forceConnectionMenu) { _bootContext->LoadDevContext(forceConnectionMenu); }
void SystemContext::Logout() {
    CloudAuthHelper::SignOut();
    // Development runs keep the stored login. There, players log out only to change the server, and may come back.
    if (!IsDev()) UserCredentialsStore::ForgetSession(_clientSetupInfo);
    LoadDevContext(true);
}

}
