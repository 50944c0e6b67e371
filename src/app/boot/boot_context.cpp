#include "app/boot/boot_context.h"

#include "accounts_services/sign_in/user_credentials_store.h"
#include "app/boot/dev_context.h"
#include "app/notices/deep_link_manager.h"
#include "app/shell/system_context.h"
#include "backend/social/social_service.h"
#include "engine/resources.h"

namespace tidewake {

BootContext& BootContext::Setup(class DevContext& devContext, const ClientSetupInfo& clientSetupInfo) {
    _devContext = &devContext;
    Object().SetName("BootContext - Client " + std::to_string(clientSetupInfo.ClientIndex));
    _socialService = &NewChild<class SocialService>(*this);
    _deepLinkManager = &NewChild<class DeepLinkManager>(*this);
    Start(_bootProcess, BootCR(UserCredentialsStore::GetUser(clientSetupInfo), clientSetupInfo));
    return *this;
}

class SystemContext* BootContext::SystemContext() const { return _systemContext.Live(); }

void BootContext::Reboot(std::shared_ptr<User> user, const ClientSetupInfo& info) {
    // The caller is a part of the SystemContext. That is safe, because Destroy() frees the SystemContext only later.
    if (_systemContext.Live()) _systemContext->Object().Destroy();
    Start(_bootProcess, BootCR(std::move(user), info));
}

void BootContext::LoadDevContext(bool forceConnectionMenu) { _devContext->Reboot(forceConnectionMenu); }

Task BootContext::BootCR(std::shared_ptr<User> user, ClientSetupInfo info) {
    co_await NextFrame(); // the previous SystemContext has been freed by then
    Resources::UnloadUnused();
    auto& system = NewChild<class SystemContext>(*this);
    _systemContext = system;
    system.Setup(*this, std::move(user), std::move(info));
    for (;; Resources::UnloadUnused()) co_await RealSeconds(60); // frees unused pictures, such as the sign-in's
}

}
