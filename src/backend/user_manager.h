// The login at the backend, and the own account: name, avatar, and where push messages go.
#pragma once

#include "backend/backend_sink.h"
#include "backend/user_api.h"

namespace tidewake {

class UserManager : public Component {
public:
    UserManager& Setup(IBackendSink& backend, UserAPI userAPI, IPushTokenSource& pushNotifications);

    void DoLogin(const std::string& cloudAuthToken, LoggedIn onLoginSuccess, Answer<> onLoginFailure);
    // Completes a login, also one with a stored session: first the answer, then the event.
    void OnLogin(const std::shared_ptr<User>& serverUser, const std::shared_ptr<const Session>& session,
                 const LoggedIn& onLoginSuccess);

    // The event comes before the answer, so its listeners see the old current user still.
    void UpdatePlayerInfo(const User& user, UserReceived onSuccess, Answer<> onFailure);
    void DoPing(Answer<> onPong);

    static std::string GeneratePassword(); // of a new e-mail account; nobody ever sees it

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
