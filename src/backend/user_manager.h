// Logs in at the backend, and updates the player's account there: name, avatar, and the token for push messages.
#pragma once

#include "backend/backend_sink.h"
#include "backend/user_api.h"

namespace tidewake {

class UserManager : public Component {
public:
    UserManager& Setup(IBackendSink& backend, UserAPI userAPI, IPushTokenSource& pushNotifications);

    void DoLogin(const std::string& cloudAuthToken, LoggedIn onLoginSuccess, Callback<> onLoginFailure);
    // Completes a login: calls onLoginSuccess and then raises UserLoggedInEvent. Development runs call this directly,
    // with a stored session.
    void OnLogin(const std::shared_ptr<User>& serverUser, const std::shared_ptr<const Session>& session,
                 const LoggedIn& onLoginSuccess);

    // Raises UserPlayerInfoChangedEvent before it calls onSuccess, so listeners run before the current user is updated.
    void UpdatePlayerInfo(const User& user, UserReceived onSuccess, Callback<> onFailure);
    void DoPing(Callback<> onPong);

    static std::string GeneratePassword(); // first password of an account with an e-mail address; never shown

private:
    void OnUpdateRequired(const std::string& url);
    void OnTokenReceived(const std::string& pushToken) { UpdateUserDeviceToken(pushToken); }
    void UpdateUserDeviceToken(const std::string& pushToken);
    void DefaultErrorHandler(const BackendRequest& br) { _backend->Error(*_userAPI, br); }

    IBackendSink* _backend = nullptr;
    std::optional<UserAPI> _userAPI;
    IPushTokenSource* _pushNotifications = nullptr;
    std::shared_ptr<const Session> _currentSession;
};

}
