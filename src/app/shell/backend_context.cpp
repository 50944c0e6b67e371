#include "app/shell/backend_context.h"

#include "accounts_services/friends/social_manager.h"
#include "accounts_services/sign_in/user_credentials_store.h"
#include "app/notices/push_notifications_manager.h"
#include "app/shell/system_context.h"
#include "backend/mailbox_manager.h"
#include "backend/ranking_manager.h"
#include "backend/storage_manager.h"
#include "backend/token_manager.h"
#include "backend/user_manager.h"
#include "backend/vrask_manager.h"
#include "hud/menu/menu_context.h"
#include "hud/menu/sharing_util.h"
#include "hud/widgets/popups.h"

namespace tidewake {

BackendContext& BackendContext::Setup(SystemContext& system, const std::string& backendServerAddress,
                                      std::shared_ptr<User> user, class SocialService& socialService,
                                      DeepLinkManager& deepLinkManager) {
    _system = &system;
    _socialService = &socialService;
    _deepLinkManager = &deepLinkManager;
    _manager = &NewChild<BackendManager>(*this).Setup(backendServerAddress);
    _canvas = &MenuContext::CreateLayer(*this, &system, system.Input(), OrvelSettings::UILayer::Backend,
                                        OrvelSettings::UIDepth::Backend, OrvelSettings::UIInputPriority::Backend,
                                        system.CameraRect());
    _currentUser = std::move(user);
    _userManager = &NewChild<UserManager>(*this).Setup(*this, UserAPI(*_manager), system.PushNotifications());
    return *this;
}

void BackendContext::DoLogin(const std::string& identityToken) {
    _userManager->DoLogin(identityToken, {*this, &BackendContext::OnUserLoggedIn},
                          {*this, [this] { FatalError("txt_backendLoginError", "login_failed"); }});
}

void BackendContext::DoLoginWithUserAndSession(const std::shared_ptr<User>& user,
                                               const std::shared_ptr<const Session>& session) {
    if (!_system->IsDev()) return;
    _userManager->OnLogin(user, session, {*this, &BackendContext::OnUserLoggedIn});
    ChangePlayerInfo({}, {});
}

void BackendContext::OnUserLoggedIn(const std::shared_ptr<User>& user, const std::shared_ptr<const Session>& session) {
    _currentUser = user;
    _acceptedName = user->PlayerName;
    _socialManager = &NewChild<class SocialManager>(*this).Setup(*this, SocialAPI(*_manager), session, *_socialService,
                                                                 *_deepLinkManager);
    _mailboxManager = &NewChild<class MailboxManager>(*this).Setup(*this, MailboxAPI(*_manager), session);
    _rankingManager = &NewChild<class RankingManager>(*this).Setup(RankingAPI(*_manager), session);
    _storage = &NewChild<StorageManager>(*this).Setup(*this, StorageAPI(*_manager));
    _token = &NewChild<TokenManager>(*this).Setup(*this, TokenAPI(*_manager), session);
    _vraskManager = &NewChild<class VraskManager>(*this).Setup(*this, VraskAPI(*_manager), session);
}

void BackendContext::ChangeName(const std::string& playerName, UserReceived onSuccess, Callback<> onFailure) {
    if (_currentUser->PlayerName == playerName && !_infoIsUnsent) return onSuccess(_currentUser);
    _currentUser->PlayerName = playerName;
    // If the name is refused, go back to the old one. Otherwise, the next change of the avatar would send the refused
    // name again.
    auto refused = [this, playerName, onFailure] {
        if (_currentUser->PlayerName == playerName) { // if not, the player has chosen another name since then
            _currentUser->PlayerName = _acceptedName;
            if (!_acceptedName.empty()) RestoreOldName();
        }
        onFailure();
    };
    // Perhaps only the reply was lost, so send the name once more before giving up.
    auto askAgain = [this, onSuccess, refused] { ChangePlayerInfo(onSuccess, {*this, refused}); };
    ChangePlayerInfo(onSuccess, {*this, askAgain});
}

// Sends the old name until the backend confirms it. Although the request to change the name has failed, the backend may
// have received it, or may still receive it. The connection can be down for a long time, so this is repeated every few
// seconds.
void BackendContext::RestoreOldName() {
    ChangePlayerInfo({}, {*this, [this] {
                              After(_givingUp, RealSeconds(5), [this] {
                                  if (_infoIsUnsent && !_disaster) RestoreOldName();
                              });
                          }});
}

void BackendContext::ChangeAvatar(const std::string& avatar, UserReceived onSuccess, Callback<> onFailure) {
    if (_currentUser->PlayerAvatar == avatar && !_infoIsUnsent) return onSuccess(_currentUser);
    _currentUser->PlayerAvatar = avatar;
    ChangePlayerInfo(std::move(onSuccess), std::move(onFailure));
}

void BackendContext::ChangePlayerInfo(UserReceived onSuccess, Callback<> onFailure) {
    if (!IsCurrentUserValid()) return;
    _infoIsUnsent = true; // until the backend confirms it
    _userManager->UpdatePlayerInfo(*_currentUser,
                                   {*this,
                                    [this, onSuccess, change = ++_infoChanges](const std::shared_ptr<User>& user) {
                                        _acceptedName = user->PlayerName;
                                        if (change != _infoChanges) return onSuccess(user);
                                        _infoIsUnsent = false;
                                        _currentUser->UpdateWithUser(*user);
                                        // Update the stored user, too. A development run starts with the stored user
                                        // and sends their name to the backend, which would bring back the old name.
                                        UserCredentialsStore::SetCredentials(_system->SetupInfo(), *user, nullptr);
                                        onSuccess(user);
                                    }},
                                   std::move(onFailure));
}

void BackendContext::Error(const BackendAPI& api, const BackendRequest& br) {
    api.LogFailure(br);
    if (br.GetStatusCode() != 401) return;
    std::string body(br.GetResponse());
    const char* message = body == "credentials" ? "txt_backendBadCredentials"
                          : body == "cheater"   ? "txt_backendCheater"
                          : body == "banned"    ? "txt_backendBanned"
                                                : "txt_backendLogoutDetected";
    FatalError(message, body + "_401");
    // Forget the refused session. Otherwise, development runs would keep using it.
    UserCredentialsStore::ForgetSession(_system->SetupInfo());
}

void BackendContext::GiveUp() {
    _disaster = true;
    // Close the wait screen. Otherwise, its wheel would be visible behind the alert.
    if (_block) _canvas->Close(*std::exchange(_block, nullptr));
}

void BackendContext::FatalError(const std::string& message, const std::string& reason) {
    if (_disaster) return;
    Events().BackendErrorEvent.Raise(reason);
    GiveUp();
    LocalizationManager& texts = *_system->LocalizationManager();
    std::string text = texts.GetString(message);
    std::shared_ptr<User> known = _system->GetLastLoggedInUser();
    if (known && !known->Uid.empty()) text += "\n\n" + texts.GetString("txt_backendSupportCode", {known->Uid});
    // Show the alert in its own layer, above everything that is shown now or later.
    OrvelCanvas& top = MenuContext::CreateLayer(*this, _system, _system->Input(), OrvelSettings::UILayer::Alert,
                                                OrvelSettings::UIDepth::Alert, OrvelSettings::UIInputPriority::Alert,
                                                _system->CameraRect());
    auto& popup =
        AlertPopup::Create(top, "txt_backendError", text, "txt_backendReboot", [this] { _system->OnFatalError(); });
    _system->AddBackdrop(popup);
    top.Push(popup);
}

void BackendContext::ForceUpdate(const std::string& url) {
    GiveUp();
    auto& popup = MessagePopup::Create(*_canvas, "txt_backendForceUpdateTitle", "txt_backendForceUpdateDesc");
    if (!url.empty())
        popup.Popup().AddButton("txt_backendForceUpdateGet", [this, url] { SharingUtil::OpenLink(*_canvas, url); });
    _system->AddBackdrop(popup);
    _canvas->Push(popup);
}

void BackendContext::OnUpdate() {
    if (_disaster) return;
    bool blocks = _manager->GetLiveRequestCount(RequestPriority::Blocking) > 0;
    // If a new game follows, the wait screen stays until the old game is gone. Otherwise, the old game would be visible
    // again for a moment.
    if (_block && !_system->MayLeaveSession()) {
        _canvas->Close(*std::exchange(_block, nullptr));
        _canvas->Input()->SetEnabled(false);
    } else if (!_block && blocks) {
        _block = &BlockingView::Create(*_canvas, "NETWORKIN'");
        _canvas->Push(*_block);
        _canvas->Input()->SetEnabled(true);
    }
}

}
