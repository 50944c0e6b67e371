// A client without a window or graphics. It joins a room in the same steps and with the same code as the game: sign-in,
// login, name, connect token, room.
#pragma once

#include "backend/cloud/local_cloud_auth.h"
#include "backend/token_manager.h"
#include "backend/user_manager.h"
#include "protocol/chat_messages.h"
#include "protocol/session_messages.h"
#include "protocol/web_socket_client.h"

namespace tidewake::server {

class HeadlessClient : public Component, public IBackendSink, public IPushTokenSource {
public:
    // Signs in at once, as a new guest. Calls "note" with one line of text for each step.
    HeadlessClient& Setup(const std::string& address, std::string playerName,
                          std::function<void(const std::string&)> note);
    void Say(const std::string& text);
    void Enter(); // joins a room, with the current login

    Event<const NetworkMessage&> HeardEvent; // each message from the game server

    bool IsInRoom() const { return _inRoom; }
    const std::string& Uid() const { return _user->Uid; }
    uint64_t ClientId() const { return _connection ? _connection->GetClientId() : 0; }
    WebSocketClient* Connection() const { return _connection.Live(); }

    void Error(const BackendAPI& api, const BackendRequest& br) override;
    void FatalError(const std::string& message, const std::string& reason) override {
        _note("fatal: " + message + ", " + reason);
    }
    void ForceUpdate(const std::string& url) override { _note("update: " + url); }
    std::shared_ptr<User> CurrentUser() const override { return _user; }
    BackendEvents& Events() override { return _backend->Events(); }
    std::string PushToken() const override { return ""; }
    Event<const std::string&>& TokenReceivedEvent() override { return _pushEvent; }

private:
    void OnLogin(const std::shared_ptr<User>& user, const std::shared_ptr<const Session>& session);
    void Connect(const SecureTokenServerResponse& token);
    void OnMessage(const NetworkMessage& message);

    std::function<void(const std::string&)> _note;
    std::string _playerName;
    BackendManager* _backend = nullptr;
    LocalCloudAuth* _auth = nullptr;
    UserManager* _users = nullptr;
    TokenManager* _tokens = nullptr;
    Weak<WebSocketClient> _connection;
    std::shared_ptr<User> _user = std::make_shared<User>();
    Event<const std::string&> _pushEvent;
    bool _inRoom = false;
};

}
