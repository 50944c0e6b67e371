#include "backend/user_manager.h"

#include "common/hashing.h"

namespace tidewake {

UserManager& UserManager::Setup(IBackendSink& backend, UserAPI userAPI, IPushTokenSource& pushNotifications) {
    _backend = &backend;
    _userAPI.emplace(std::move(userAPI));
    _pushNotifications = &pushNotifications;
    return *this;
}

void UserManager::DoLogin(const std::string& cloudAuthToken, LoggedIn onLoginSuccess, Callback<> onLoginFailure) {
    _userAPI->Login(
        cloudAuthToken, _pushNotifications->PushToken(), _currentSession.get(),
        {*this, [this, onLoginSuccess](auto& user, auto& session) { OnLogin(user, session, onLoginSuccess); }},
        {*this, &UserManager::OnUpdateRequired}, {*this, [this, onLoginFailure](const BackendRequest& br) {
                                                      DefaultErrorHandler(br);
                                                      onLoginFailure();
                                                  }});
}

void UserManager::OnLogin(const std::shared_ptr<User>& serverUser, const std::shared_ptr<const Session>& session,
                          const LoggedIn& onLoginSuccess) {
    _currentSession = session;
    onLoginSuccess(serverUser, session);
    _backend->Events().UserLoggedInEvent.Raise(serverUser, session);
    auto& tokenReceived = _pushNotifications->TokenReceivedEvent();
    tokenReceived.Leave(*this, &UserManager::OnTokenReceived); // so that a second login doesn't subscribe twice
    tokenReceived.Join(*this, &UserManager::OnTokenReceived);
}

void UserManager::OnUpdateRequired(const std::string& url) {
    // A button will open this address, so accept only web pages and the app store.
    bool canOpen = url.starts_with("https://") || url.starts_with("http://") || url.starts_with("market://");
    _backend->ForceUpdate(canOpen ? url : "");
}

void UserManager::UpdatePlayerInfo(const User& user, UserReceived onSuccess, Callback<> onFailure) {
    if (!_currentSession) return onFailure();
    _userAPI->UpdatePlayerInfo(user, *_currentSession,
                               {*this,
                                [this, onSuccess](const std::shared_ptr<User>& updated) {
                                    _backend->Events().UserPlayerInfoChangedEvent.Raise(updated);
                                    onSuccess(updated);
                                }},
                               {*this, [this, onFailure](const BackendRequest& br) {
                                    DefaultErrorHandler(br);
                                    onFailure();
                                }});
}

void UserManager::UpdateUserDeviceToken(const std::string& pushToken) {
    if (pushToken.empty() || !_backend->IsCurrentUserValid() || _backend->CurrentUser()->DeviceToken == pushToken)
        return;
    std::shared_ptr<User> user = _backend->CurrentUser();
    user->DeviceToken = pushToken;
    _userAPI->UpdateUserInfo(*user, *_currentSession, {}, {*this, &UserManager::DefaultErrorHandler});
}

void UserManager::DoPing(Callback<> onPong) {
    if (_currentSession) _userAPI->Ping(*_currentSession, onPong, {*this, &UserManager::DefaultErrorHandler});
}

std::string UserManager::GeneratePassword() {
    std::string password;
    while (password.size() < 10)
        for (uint8_t byte : Hashing::RandomBytes(16))
            // Bytes from 250 on are skipped, so that all digits are equally likely.
            if (byte < 250 && password.size() < 10) password += char('0' + byte % 10);
    return password;
}

}
