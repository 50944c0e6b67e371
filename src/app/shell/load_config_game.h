// One session in a room: enters it, leaves it, and handles a connection that ends by itself.
#pragma once

#include "app/shell/loading_manager.h"
#include "engine/tracked.h"
#include "model/connect_token.h"
#include "model/wire_enums.h"

namespace tidewake {

class ClientContext;
class OrvelView;
class WebSocketClient;

class LoadConfigGame : public LoadConfig {
public:
    LoadConfigGame(SystemContext& system, SecureTokenServerResponse tokenResponse);
    Task Load() override;
    Task Unload() override;
    const char* ToString() const override { return "LoadConfigGame"; }

private:
    void ShowBlockingScreen(const char* label);
    void HideBlockingScreen();
    void OnDisconnection(const std::string& message, DisconnectReason reason);
    void ShowDisconnectionPopup(DisconnectReason reason);

    // Number of connections that were lost since the last session began. All clients in this process share this
    // counter.
    static inline int FailCount = 0;

    SystemContext& _system;
    SecureTokenServerResponse _tokenResponse;
    Weak<WebSocketClient> _wsClient;
    Weak<ClientContext> _clientContext;
    Weak<OrvelView> _blockingView;
    bool _unloading = false;
};

}
