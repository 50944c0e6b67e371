// The game's access to the backend: the login and all that works with it, the one place where failures end, and the
// wait screen while something blocks.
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
    // The user is the one this client had last; a login replaces it.
    BackendContext& Setup(SystemContext& system, const std::string& backendServerAddress, std::shared_ptr<User> user,
                          SocialService& socialService, DeepLinkManager& deepLinkManager);

    BackendManager& Manager() const { return *_manager; }
    BackendEvents& Events() override { return _manager->Events(); }
    std::shared_ptr<User> CurrentUser() const override { return _currentUser; }
    // None before the login
    class SocialManager* SocialManager() const { return _socialManager; }
    class RankingManager* RankingManager() const { return _rankingManager; }
    class MailboxManager* MailboxManager() const { return _mailboxManager; }
    StorageManager* Storage() const { return _storage; }
    TokenManager* Token() const { return _token; }
    class VraskManager* VraskManager() const { return _vraskManager; }

    void DoLogin(const std::string& identityToken);
    // Development only: goes on with a login that was kept.
    void DoLoginWithUserAndSession(const std::shared_ptr<User>& user, const std::shared_ptr<const Session>& session);

    void ChangeName(const std::string& playerName, UserReceived onSuccess, Answer<> onFailure);
    void ChangeAvatar(const std::string& avatar, UserReceived onSuccess, Answer<> onFailure);

    void Error(const BackendAPI& api, const BackendRequest& br) override;
    void FatalError(const std::string& message, const std::string& reason) override; // only the first one is shown
    void ForceUpdate(const std::string& url) override;

protected:
    void OnUpdate() override;

private:
    void GiveUp(); // an alert follows that has no way back
    void OnUserLoggedIn(const std::shared_ptr<User>& user, const std::shared_ptr<const Session>& session);
    void ChangePlayerInfo(UserReceived onSuccess, Answer<> onFailure);
    void GiveNameUp();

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
    std::string _acceptedName; // the last one that the backend is known to have
    TaskHandle _givingUp;
    bool _infoIsUnsent = false;  // the backend refused the latest name or avatar
    int _infoChanges = 0;        // what an answer to an earlier one tells is out of date
    bool _disaster = false;      // an alert without a way back is shown
    OrvelView* _block = nullptr; // the wait screen while it is shown
};

}
