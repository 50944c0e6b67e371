// Holds back messages about the player's own data while they may be out of date. The client shows the player's changes
// at once, without waiting for the server. A message that the server sent before it received the latest change would
// undo that change on the screen for a moment. So the client sends a ping after each change. The server answers the
// latest ping with a pong, after all messages that the changes have caused. When that pong arrives, the messages that
// were held back are delivered, except those that a later message has replaced.
#pragma once

#include "engine/component.h"

namespace tidewake {

class ClientContext;
class KitManager;
class NetworkMessage;

class DeferredUpdates : public Component {
public:
    DeferredUpdates& Setup(ClientContext& client, const KitManager& kits);

    // Call this after sending a change: a message that can change what the player owns.
    void OnChange();
    bool Keeps(const NetworkMessage& message); // true if the message is held back; otherwise, the caller delivers it
    // Returns a function for the latest change that was sent: it returns true until the server has answered this
    // change. If more changes follow, it may return true until these are answered, too.
    std::function<bool()> Awaits() const;

private:
    bool IsOwn(const NetworkMessage& message) const;
    template<class Message> bool Keep(const NetworkMessage& message);
    void OnPong(uint16_t sequence);
    void WaitForPong();
    void DeliverAll();

    ClientContext* _client = nullptr;
    const KitManager* _kits = nullptr;
    // Numbers of the latest change that was sent, and of the latest one that the server has answered
    uint16_t _latest = 0, _heard = 0;
    // True if the server answers pings, false if it is an older server that doesn't. Empty until this is known.
    std::optional<bool> _serverAnswersPings;
    TaskHandle _patience;
    std::vector<std::shared_ptr<NetworkMessage>> _waiting;
};

}
