// The connection of one session to the game server.
#pragma once

#include "engine/component.h"
#include "engine/event.h"
#include "model/connect_token.h"
#include "protocol/connection_stats.h"
#include "protocol/network_message.h"

namespace tidewake {

class WebSocket;

// Sends the connect token first, then queued messages ten times per second. Once per frame, raises an event for each
// message that has arrived. When the connection ends, the next OnUpdate calls onDisconnect with the reason. The client
// never reconnects by itself.
class WebSocketClient : public Component {
public:
    using DisconnectCallback = std::function<void(const std::string& text, DisconnectReason reason)>;

    WebSocketClient();
    WebSocketClient& Setup(SecureTokenServerResponse secureToken, DisconnectCallback onDisconnect);

    template<std::derived_from<NetworkMessage> Message> void Send(Message msg) {
        Send(std::make_shared<Message>(std::move(msg)));
    }
    void Send(std::shared_ptr<NetworkMessage> msg);

    Event<const NetworkMessage&> MessageReceivedEvent; // the message is valid only during the call

    void Disconnect(DisconnectReason reason); // takes effect in the next frame
    void Close();                             // at once, without calling onDisconnect

    bool IsConnected() const;
    bool IsClosed() const { return _isClosed; }
    const std::string& GetServerEndPointAddress() const { return _url; }
    const ConnectionStats& GetStats() const;
    uint64_t GetClientId() const { return _clientID; }

protected:
    void OnUpdate() override;
    void OnDestroy() override { Close(); }

private:
    struct Link;

    void OnOpen();
    void TickSend();
    void PumpSend();
    Task PumpReceiveCR();

    std::shared_ptr<Link> _link; // everything that the network thread may access
    std::shared_ptr<WebSocket> _ws;
    SecureTokenServerResponse _secureToken;
    std::string _url;
    uint64_t _clientID = 0;
    DisconnectCallback _onDisconnect;
    bool _isClosed = false;
    std::vector<std::shared_ptr<NetworkMessage>> _messageSendQueue;
};

}
