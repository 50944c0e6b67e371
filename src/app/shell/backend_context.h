// One client's access to the backend: logs in, owns the managers that need a login, shows fatal errors, and covers the
// screen while a blocking request runs.
#pragma once

#include "backend/backend_manager.h"
#include "backend/backend_sink.h"
#include "backend/user_api.h"

namespace tidewake {

class DeepLinkManager;
class MailboxManager;
class OrvelCanvas;
class OrvelView;
class RankingManager;
class SocialManager;
class SocialService;
class StorageManager;
class SystemContext;
class TokenManager;
class UserManager;
class VraskManager;

class BackendContext : public Component, public IBackendSink {
public:
    // The parameter "user" is the player who was last logged in on this client, or null. CurrentUser() returns this
    // player until the next login.
    BackendContext& Setup(SystemContext& system, const std::string& backendServerAddress, std::shared_ptr<User> user,
                          SocialService& socialService, DeepLinkManager& deepLinkManager);

    BackendManager& Manager() const { return *_manager; }
    BackendEvents& Events() override { return _manager->Events(); }
    std::shared_ptr<User> CurrentUser() const override { return _currentUser; }
    // Null before the login
    class SocialManager* SocialManager() const { return _socialManager; }
    class RankingManager* RankingManager() const { return _rankingManager; }
    class MailboxManager* MailboxManager() const { return _mailboxManager; }
    StorageManager* Storage() const { return _storage; }
    TokenManager* Token() const { return _token; }
    class VraskManager* VraskManager() const { return _vraskManager; }

    void DoLogin(const std::string& identityToken);
    // Development runs only: continues with a stored login.
    void DoLoginWithUserAndSession(const std::shared_ptr<User>& user, const std::shared_ptr<const Session>& session);

    void ChangeName(const std::string& playerName, UserReceived onSuccess, Callback<> onFailure);
    void ChangeAvatar(const std::string& avatar, UserReceived onSuccess, Callback<> onFailure);

    void Error(const BackendAPI& api, const BackendRequest& br) override;
    void FatalError(const std::string& message, const std::string& reason) override; // only the first error is shown
    void ForceUpdate(const std::string& url) override;

protected:
    void OnUpdate() override;

private:
    void GiveUp(); // call before showing an alert that the player can't close
    void OnUserLoggedIn(const std::shared_ptr<User>& user, const std::shared_ptr<const Session>& session);
    void ChangePlayerInfo(UserReceived onSuccess, Callback<> onFailure);
    void RestoreOldName();

    SystemContext* _system = nullptr;
    BackendManager* _manager = nullptr;
    OrvelCanvas* _canvas = nullptr;
    UserManager* _userManager = nullptr;
    SocialService* _socialService = nullptr;
    DeepLinkManager* _deepLinkManager = nullptr;
    class SocialManager* _socialManager = nullptr;
    class RankingManager* _rankingManager = nullptr;
    class MailboxManager* _mailboxManager = nullptr;
    StorageManager* _storage = nullptr;
    TokenManager* _token = nullptr;
    class VraskManager* _vraskManager = nullptr;
    std::shared_ptr<User> _currentUser;
    std::string _acceptedName; // the last name that the backend has confirmed
    TaskHandle _givingUp;
    bool _infoIsUnsent = false;  // true until the backend confirms the latest name and avatar
    int _infoChanges = 0;        // counts changes of name and avatar, to ignore outdated replies
    bool _disaster = false;      // true once an alert is shown that the player can't close
    OrvelView* _block = nullptr; // the wait screen; null while there is none
};

}
