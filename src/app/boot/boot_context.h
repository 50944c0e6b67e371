// The root of one client. A restart of the client replaces its SystemContext, but keeps its SocialService and
// DeepLinkManager.
#pragma once

#include "app/boot/client_setup_info.h"
#include "backend/user.h"
#include "engine/component.h"

namespace tidewake {

class DeepLinkManager;
class DevContext;
class SocialService;
class SystemContext;

class BootContext : public Component {
public:
    BootContext& Setup(class DevContext& devContext, const ClientSetupInfo& clientSetupInfo);

    class DevContext& DevContext() const { return *_devContext; }
    class SocialService& SocialService() const { return *_socialService; }
    class DeepLinkManager& DeepLinkManager() const { return *_deepLinkManager; }
    class SystemContext* SystemContext() const; // null while the client starts

    void Reboot(std::shared_ptr<User> user, const ClientSetupInfo& info);
    void OnGameFatalError() { LoadDevContext(true); }
    void LoadDevContext(bool forceConnectionMenu);

private:
    Task BootCR(std::shared_ptr<User> user, ClientSetupInfo info);

    class DevContext* _devContext = nullptr;
    class SocialService* _socialService = nullptr;
    class DeepLinkManager* _deepLinkManager = nullptr;
    Weak<class SystemContext> _systemContext;
    TaskHandle _bootProcess;
};

}
