#include "app/shell/load_config_game.h"

#include "app/session/client_context.h"
#include "app/shell/backend_context.h"
#include "app/shell/system_context.h"
#include "app/shell/system_events.h"
#include "common/enum_util.h"
#include "engine/resources.h"
#include "hud/widgets/popups.h"
#include "protocol/web_socket_client.h"

namespace tidewake {

LoadConfigGame::LoadConfigGame(SystemContext& system, SecureTokenServerResponse tokenResponse)
    : _system(system)
    , _tokenResponse(std::move(tokenResponse)) {}

Task LoadConfigGame::Load() {
    ShowBlockingScreen("Connectin'");
    _wsClient = NewChild<WebSocketClient>(_system);
    _wsClient->Setup(_tokenResponse, [this](const std::string& text, DisconnectReason reason) {
        HideBlockingScreen();
        OnDisconnection(text, reason);
    });
    // If the connection fails, this wait doesn't end. The callback above then restarts the client, or shows a message
    // with a button that does.
    co_await Until{[this] { return _wsClient.Live() && _wsClient->IsConnected(); }};
    HideBlockingScreen();
    ClientContext& client = NewChild<ClientContext>(_system);
    _clientContext = client;
    client.Setup(_system, *_wsClient, _tokenResponse.Parse().Realm);
    ShowBlockingScreen("Loadin'");
    co_await Until{[this] { return _clientContext.Live() && _clientContext->IsReady(); }};
    HideBlockingScreen();
    FailCount = 0;
}

Task LoadConfigGame::Unload() {
    constexpr float PATIENCE = 1; // seconds of game time to wait until the server closes the connection
    co_await NextFrame();
    _unloading = true;
    if (!_clientContext.Live()) co_return;
    _clientContext->SendDisconnectRequest();
    double deadline = _system.Scene().Time().Game + PATIENCE;
    co_await Until{[this, deadline] {
        return _system.Scene().Time().Game >= deadline || !_clientContext.Live() || !_clientContext->IsConnected();
    }};
    if (_clientContext.Live()) _clientContext->Object().Destroy();
    co_await NextFrame(); // the old game has been freed by then
    Resources::UnloadUnused();
}

void LoadConfigGame::ShowBlockingScreen(const char* label) {
    if (_blockingView.Live()) return;
    _blockingView = BlockingView::Create(_system.Canvas(), label);
    _system.Canvas().Push(*_blockingView);
}

void LoadConfigGame::HideBlockingScreen() {
    if (_blockingView.Live()) _system.Canvas().Close(*_blockingView);
    _blockingView = nullptr;
}

void LoadConfigGame::OnDisconnection(const std::string& message, DisconnectReason reason) {
    constexpr int MOST_SILENT_REBOOTS = 4;
    if (_unloading) return LogInformation("Ignoring disconnection because we're already unloading.");
    if (reason == DisconnectReason::ByRequest) return;
    if (_wsClient.Live()) _wsClient->Object().Destroy();
    std::string name(EnumUtil::Name(reason));
    LogWarning("OnBrinehallServerConnectionError: " + message + ", reason: " + name);
    if (FailCount < MOST_SILENT_REBOOTS) {
        if (reason == DisconnectReason::WebSocketClose || reason == DisconnectReason::WebSocketError) {
            ++FailCount;
            return _system.RebootWithCurrentUser();
        }
        _system.BrinehallEvents().BrinehallErrorEvent.Raise("disconnect_" + ToLower(name));
    }
    ShowDisconnectionPopup(reason);
}

void LoadConfigGame::ShowDisconnectionPopup(DisconnectReason reason) {
    // Most reasons have their own texts. The others share those of "Unknown".
    std::string_view prefix = EnumUtil::Name(reason);
    if (prefix.empty() || reason == DisconnectReason::None || reason == DisconnectReason::ByRequest ||
        reason == DisconnectReason::RoomClosed)
        prefix = "Unknown";
    auto key = [prefix](const char* part) { return "txt_errorBrinehall" + std::string(prefix) + part; };
    LocalizationManager& texts = *_system.LocalizationManager();
    std::string text = texts.GetString(key("Desc")) + "\n\n" +
                       texts.GetString("txt_backendSupportCode", {_system.Backend().CurrentUser()->Uid});
    auto& popup = AlertPopup::Create(_system.Canvas(), key("Title"), text, key("Button"),
                                     [&system = _system] { system.RebootWithCurrentUser(); });
    _system.AddBackdrop(popup);
    _system.Canvas().Push(popup);
}

}
