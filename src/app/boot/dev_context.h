// The root of the whole program: chooses the backend and the number of clients that share the screen, and restarts all
// clients after a fatal error or a log-out.
#pragma once

#include "app/boot/client_setup_info.h"
#include "backend/user.h"
#include "common/input_manager.h"

namespace tidewake {

class BootContext;
class LocalCloudAuth;
class ServerConnectMenuController;

// The hosts and the number of clients that were used last, saved on this device.
struct DevContextProfile {
    std::vector<std::string> IronquayHosts; // most recently used first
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

    static bool IsDev(); // true in a development run, with TIDEWAKE_DEV=1
    static std::string BuiltInHost();

    void Reboot(bool forceConnectionMenu); // restarts all clients; only development runs show the connection menu
    void LoadGame(const std::string& ironquayHost, int clientCount);
    bool HasPlayed = false; // true once any client has tried to enter a room in this run

private:
    void Setup();
    void PrepareLoadGame(bool forceConnectionMenu);
    // Sends the report of an earlier crash, if there is one, and deletes it once the server has received it.
    void SendCrashReport(const std::string& ironquayHost);
    void AddBootContext(const ClientSetupInfo& info);

    InputManager _input;
    ServerConnectMenuController* _connectMenuController = nullptr;
    LocalCloudAuth* _cloudAuth = nullptr; // shared by all clients of this program
    std::string _cloudAuthHost;
    std::vector<BootContext*> _bootContexts;
};

std::string LocalAddress(); // this device's local address, which begins with 192 or 10; empty if it has none
}
