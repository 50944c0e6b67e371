// The root of a run: decides which backend is asked and how many clients share the screen, and starts them anew when
// one cannot go on.
#pragma once

#include "app/boot/client_setup_info.h"
#include "backend/user.h"
#include "common/input_manager.h"

namespace tidewake {

class BootContext;
class LocalCloudAuth;
class ServerConnectMenuController;

// What a developer chose last, kept on this device.
struct DevContextProfile {
    std::vector<std::string> IronquayHosts; // the latest first
    int ClientCount = 1;

    static DevContextProfile Load();
    void Save();
    void Use(const std::string& host, int clientCount);

    void Fields(auto& field) {
        field("IronquayHosts", IronquayHosts);
        field("ClientCount", ClientCount);
    }
};

class DevContext : public Component {
public:
    static DevContext& Create(class Scene& scene);

    static bool IsDev(); // a development run: TIDEWAKE_DEV is set
    static std::string BuiltInHost();

    void Reboot(bool forceConnectionMenu); // all clients; the menu comes in development runs only
    void LoadGame(const std::string& ironquayHost, int clientCount);
    bool HasPlayed = false; // since the program began

private:
    void Setup();
    void PrepareLoadGame(bool forceConnectionMenu);
    void SendCrashReport(const std::string& ironquayHost); // if there is one; it stays until the server has it
    void AddBootContext(const ClientSetupInfo& info);

    InputManager _input;
    ServerConnectMenuController* _connectMenuController = nullptr;
    LocalCloudAuth* _cloudAuth = nullptr; // one signed-in account for the whole program
    std::string _cloudAuthHost;
    std::vector<BootContext*> _bootContexts;
};

std::string LocalAddress(); // of this device in its own network; empty when it is in none

}
