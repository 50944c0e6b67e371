#include "protocol/web_socket_client.h"

#include "common/enum_util.h"
#include "common/metronome.h"
#include "engine/net/web_socket.h"
#include "protocol/handover_queue.h"
#include "protocol/packet.h"
#include "protocol/session_messages.h"

namespace tidewake {

// The data that the network thread uses. It can outlive the client, because one of the socket's callbacks may still be
// running when the client is destroyed.
struct WebSocketClient::Link {
    HandoverQueue<std::shared_ptr<NetworkMessage>> Received;
    ConnectionStats Stats;
    std::atomic<DisconnectReason> Reason = DisconnectReason::None;
    bool HasMoved = false; // true if the player now uses another device

    void OnBinary(std::span<const uint8_t> frame) {
        Stats.CountDown(frame.size());
        try {
            ByteReader reader(frame);
            while (auto message = NetworkMessage::ReadMessage(reader)) {
                auto* end = message->As<NetworkMessageClientDisconnect>();
                HasMoved |= end && end->Reason == DisconnectReason::OtherDevice;
                Received.Push(std::move(message));
            }
        } catch (const std::exception& error) {
            LogError(std::string("Something went wrong in packet receiving thread: ") + error.what());
        }
    }
    void OnClose(uint16_t code, const std::string& reason) {
        LogInformation("OnClose - code: " + std::to_string(code) + ", reason: " + reason + ", wasClean: true");
        End(DisconnectReason::WebSocketClose);
    }
    void OnError(const std::string& text) {
        LogWarning("OnError: " + text);
        End(DisconnectReason::WebSocketError);
    }
    // If the player connects with another device, the server sends a last message that says so, and then closes the
    // connection. After a pause of the connection or of this device, both arrive together, and the client closes before
    // it handles the message. Without HasMoved, it would then reconnect and disconnect the other device.
    void End(DisconnectReason reason) { Reason = HasMoved ? DisconnectReason::OtherDevice : reason; }
};

WebSocketClient::WebSocketClient() : _link(std::make_shared<Link>()) {}

WebSocketClient& WebSocketClient::Setup(SecureTokenServerResponse secureToken, DisconnectCallback onDisconnect) {
    _secureToken = std::move(secureToken);
    _onDisconnect = std::move(onDisconnect);
    TokenServerResponse token = _secureToken.Parse();
    _clientID = token.ClientID;
    _url = token.URL;
    _ws = WebSocket::Connect(_url, *this,
                             {.Open = [this] { OnOpen(); },
                              .Binary = [link = _link](auto frame) { link->OnBinary(frame); },
                              .Close = [link = _link](uint16_t code, auto& reason) { link->OnClose(code, reason); },
                              .Error = [link = _link](auto& text) { link->OnError(text); }});
    return *this;
}

void WebSocketClient::OnOpen() {
    LogInformation("OnOpen " + _url);
    if (IsConnected()) _ws->SendText(_secureToken.ToString());
    _link->Stats.Restart();
    Start(Metronome::PreciseLoopCR(10, [this] { TickSend(); }));
    Start(PumpReceiveCR());
}

bool WebSocketClient::IsConnected() const { return _ws && _ws->IsOpen() && _link->Reason == DisconnectReason::None; }

const ConnectionStats& WebSocketClient::GetStats() const { return _link->Stats; }

void WebSocketClient::Disconnect(DisconnectReason reason) { _link->Reason = reason; }

void WebSocketClient::Send(std::shared_ptr<NetworkMessage> msg) { _messageSendQueue.push_back(std::move(msg)); }

void WebSocketClient::TickSend() {
    if (!IsConnected()) return;
    _link->Stats.Tick();
    PumpSend();
}

void WebSocketClient::PumpSend() {
    auto queue = std::exchange(_messageSendQueue, {});
    for (size_t next = 0; next < queue.size();) {
        Packet packet;
        while (next < queue.size()) {
            // Skip a message that doesn't even fit into an empty packet.
            if (!packet.TryAddMessage(queue[next]) && !packet.IsEmpty()) break;
            ++next;
        }
        ByteWriter writer;
        packet.Write(writer);
        _link->Stats.CountUp(writer.Position());
        if (IsConnected()) _ws->SendBinary(writer.Take());
    }
}

Task WebSocketClient::PumpReceiveCR() {
    while (IsConnected()) {
        for (auto& message : _link->Received.TakeAll()) {
            try {
                MessageReceivedEvent.Raise(*message);
            } catch (const std::exception& error) {
                LogError("A handler of " + std::string(message->TypeName()) + " failed: " + error.what());
            }
        }
        co_await NextFrame();
    }
}

void WebSocketClient::OnUpdate() {
    DisconnectReason reason = _link->Reason;
    if (reason == DisconnectReason::None || _isClosed) return;
    LogInformation("Disconnect because " + std::string(EnumUtil::Name(reason)));
    Close();
    if (_onDisconnect) _onDisconnect("Disconnect", reason);
}

void WebSocketClient::Close() {
    _isClosed = true;
    if (auto socket = std::exchange(_ws, nullptr)) socket->Close();
}

}
