#include "tests/headless_client/headless_client.h"

#include "common/enum_util.h"
#include "engine/scene.h"

namespace tidewake::server {

HeadlessClient& HeadlessClient::Setup(const std::string& address, std::string playerName,
                                      std::function<void(const std::string&)> note) {
    _note = std::move(note);
    _playerName = std::move(playerName);
    _backend = &NewChild<BackendManager>(*this).Setup(address);
    _users = &NewChild<UserManager>(*this).Setup(*this, UserAPI(*_backend), *this);
    _auth = &NewChild<LocalCloudAuth>(*this).Setup(address, "Visitor");
    _auth->SignOut(); // so that each visit is a new guest
    auto refused = [this](const CloudFailure& failure) { _note("not signed in: " + failure.Text); };
    _auth->SignInAnonymously([this, refused](const CloudFailure* failure) {
        if (failure) return refused(*failure);
        _note("signed in");
        _auth->FetchToken([this, refused](const CloudFailure* failure, const std::string& token) {
            if (failure) return refused(*failure);
            _users->DoLogin(token, {*this, &HeadlessClient::OnLogin}, {*this, [this] { _note("login failed"); }});
        });
    });
    return *this;
}

void HeadlessClient::OnLogin(const std::shared_ptr<User>& user, const std::shared_ptr<const Session>& session) {
    _user = user;
    _note("logged in");
    _tokens = &NewChild<TokenManager>(*this).Setup(*this, TokenAPI(*_backend), session);
    User named = *user;
    named.PlayerName = _playerName;
    _users->UpdatePlayerInfo(named,
                             {*this,
                              [this](const std::shared_ptr<User>& updated) {
                                  _note("named " + updated->PlayerName);
                                  Enter();
                              }},
                             {*this, [this] { _note("name refused"); }});
}

void HeadlessClient::Enter() { _tokens->GetConnectionTokenForLatestPlayed({*this, &HeadlessClient::Connect}); }

void HeadlessClient::Connect(const SecureTokenServerResponse& token) {
    if (_connection.Live()) _connection->Object().Destroy();
    auto& connection = NewChild<WebSocketClient>(*this);
    _connection = connection;
    connection.MessageReceivedEvent.Join(*this, &HeadlessClient::OnMessage);
    connection.Setup(token, [this](const std::string&, DisconnectReason reason) {
        _inRoom = false;
        _note("disconnected: " + std::string(EnumUtil::Name(reason)));
    });
    NetworkMessageClientRegister hello;
    hello.ClientId = connection.GetClientId();
    connection.Send(hello);
}

void HeadlessClient::OnMessage(const NetworkMessage& message) {
    HeardEvent.Raise(message);
    if (auto* init = message.As<NetworkMessageGameInit>()) {
        _inRoom = true;
        _note("in " + init->GameStageId);
    } else if (auto* chat = message.As<NetworkMessageChatMessage>()) {
        _note("heard: " + chat->Message);
    } else if (auto* end = message.As<NetworkMessageClientDisconnect>()) {
        _connection->Disconnect(end->Reason);
    }
}

void HeadlessClient::Say(const std::string& text) {
    NetworkMessageChatMessage chat;
    chat.Message = text;
    chat.SenderClientID = ClientId();
    if (Connection()) Connection()->Send(chat);
}

void HeadlessClient::Error(const BackendAPI& api, const BackendRequest& br) {
    _note("error: " + std::string(api.GetModuleName()) + " " + std::to_string(br.GetStatusCode()));
}

}
