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

    void OnChange();                           // call after sending a change
    bool Keeps(const NetworkMessage& message); // true if the message is held back; otherwise, the caller delivers it
    // Returns a function that returns true until the server has answered the latest change. If more changes follow, it
    // may return true until these are answered, too.
    std::function<bool()> Awaits() const;

private:
    bool IsOwn(const NetworkMessage& message) const;
    template<class Message> bool Keep(const NetworkMessage& message);
    void OnPong(uint16_t sequence);
    void WaitForPong();
    void DeliverAll();

    ClientContext* _client = nullptr;
    const KitManager* _kits = nullptr;
    uint16_t _latest = 0, _heard = 0; // numbers of the latest change and of the latest answered change
    // True if the server answers pings, as all but older servers do. Empty until that is known.
    std::optional<bool> _serverAnswersPings;
    TaskHandle _patience;
    std::vector<std::shared_ptr<NetworkMessage>> _waiting;
};

}
