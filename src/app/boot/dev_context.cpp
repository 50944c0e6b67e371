#include "app/boot/dev_context.h"

#include "app/boot/boot_context.h"
#include "app/boot/server_connect_menu.h"
#include "backend/cloud/local_cloud_auth.h"
#include "backend/crash_api.h"
#include "engine/device/crash_report.h"
#include "engine/device/files.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "engine/setting.h"
#include "hud/menu/menu_context.h"

#include <arpa/inet.h>
#include <ifaddrs.h>

namespace tidewake {

namespace {
constexpr const char* PROFILE_KEY = "DevContextProfile";
}

std::string LocalAddress() {
    std::string found;
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces)) return found;
    for (ifaddrs* at = interfaces; at; at = at->ifa_next) {
        if (!at->ifa_addr || at->ifa_addr->sa_family != AF_INET) continue;
        char text[INET_ADDRSTRLEN] = "";
        inet_ntop(AF_INET, &reinterpret_cast<sockaddr_in*>(at->ifa_addr)->sin_addr, text, sizeof text);
        std::string_view address = text;
        if (address.starts_with("192") || address.starts_with("10")) found = address;
    }
    freeifaddrs(interfaces);
    return found;
}

DevContextProfile DevContextProfile::Load() {
    std::string local = LocalAddress();
    DevContextProfile profile{{local, DevContext::BuiltInHost()}};
    std::string stored = Preferences::GetString(PROFILE_KEY);
    if (!stored.empty()) FromJson(stored, profile);
    auto& hosts = profile.IronquayHosts;
    if (std::find(hosts.begin(), hosts.end(), local) == hosts.end()) hosts.push_back(local);
    std::erase(hosts, ""); // LocalAddress() may be empty
    if (hosts.empty()) hosts.push_back(DevContext::BuiltInHost());
    if (std::getenv(Setting::ADDRESS)) { // an address given for this run takes precedence over the last used one
        std::erase(hosts, DevContext::BuiltInHost());
        hosts.insert(hosts.begin(), DevContext::BuiltInHost());
    }
    return profile;
}

void DevContextProfile::Save() {
    Preferences::SetString(PROFILE_KEY, ToJson(*this));
    Preferences::Commit();
}

void DevContextProfile::Use(const std::string& host, int clientCount) {
    std::erase(IronquayHosts, host);
    IronquayHosts.insert(IronquayHosts.begin(), host);
    if (clientCount > 0)
        ClientCount = clientCount;
    else
        LogWarning("Client count must be greater than 0");
    Save();
}

bool DevContext::IsDev() {
    const char* dev = std::getenv(Setting::DEV);
    return dev && *dev && *dev != '0';
}

std::string DevContext::BuiltInHost() {
    const char* host = std::getenv(Setting::ADDRESS);
    return host && *host ? host : "127.0.0.1";
}

DevContext& DevContext::Create(class Scene& scene) {
    DevContext& context = NewChild<DevContext>(scene.Root());
    context.Setup();
    return context;
}

void DevContext::Setup() {
    OrvelCanvas& canvas = MenuContext::CreateLayer(*this, nullptr, _input, OrvelSettings::UILayer::Backend,
                                                   OrvelSettings::UIDepth::Backend,
                                                   OrvelSettings::UIInputPriority::Backend, {0, 0, 1, 1});
    _connectMenuController = &Object().Add<ServerConnectMenuController>().Setup(*this, canvas);
    if (const char* count = std::getenv(Setting::CLIENTS)) { // saved, so it applies until the menu changes it
        DevContextProfile profile = DevContextProfile::Load();
        profile.ClientCount = std::clamp(std::atoi(count), 1, 4);
        profile.Save();
    }
    PrepareLoadGame(false);
}

void DevContext::PrepareLoadGame(bool forceConnectionMenu) {
    if (!IsDev()) return LoadGame(BuiltInHost(), 1);
    DevContextProfile profile = DevContextProfile::Load();
    if (forceConnectionMenu)
        _connectMenuController->ShowConnectMenu(profile.IronquayHosts, profile.ClientCount);
    else
        LoadGame(profile.IronquayHosts[0], profile.ClientCount);
}

void DevContext::Reboot(bool forceConnectionMenu) {
    for (BootContext* client : _bootContexts) client->Object().Destroy();
    _bootContexts.clear();
    PrepareLoadGame(forceConnectionMenu);
}

void DevContext::LoadGame(const std::string& ironquayHost, int clientCount) {
    DevContextProfile::Load().Use(ironquayHost, clientCount);
    if (!_cloudAuth || _cloudAuthHost != ironquayHost) {
        if (_cloudAuth) _cloudAuth->Object().Destroy();
        _cloudAuth = &NewChild<LocalCloudAuth>(*this).Setup(_cloudAuthHost = ironquayHost, IsDev() ? "Dev" : "");
    }
    SendCrashReport(ironquayHost);
    for (int i = 0; i < clientCount; ++i) AddBootContext({ironquayHost, i, clientCount});
}

// Called before the clients start. Otherwise, a bug that crashes the game at every start would never be reported.
void DevContext::SendCrashReport(const std::string& ironquayHost) {
    std::string path = CrashReport::Path();
    if (auto report = Files::Read(path))
        CrashAPI(NewChild<BackendManager>(*this).Setup(ironquayHost)).SendReport(*report, [path] {
            Files::Delete(path);
        });
}

void DevContext::AddBootContext(const ClientSetupInfo& info) {
    constexpr float APART = 500; // world units between the games of several clients
    BootContext& client = NewChild<BootContext>(Scene().Root());
    client.Object().SetPosition({float(info.ClientIndex) * APART, 0});
    client.Setup(*this, info);
    _bootContexts.push_back(&client);
}

}
