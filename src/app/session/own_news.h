// What the server says about the player's own things. The client shows each change at once (an optimistic update), so
// what the server has said before it heard of the latest one would undo that for a moment: it waits here. A ping
// follows each change, and its pong comes after all that came of the change. Then each thing is told once, as it was
// last said.
#pragma once

#include "engine/component.h"

namespace tidewake {

class ClientContext;
class KitManager;
class NetworkMessage;

class OwnNews : public Component {
public:
    OwnNews& Setup(ClientContext& client, const KitManager& kits);

    void OnChange();                           // which was just sent
    bool Keeps(const NetworkMessage& message); // false: it may be told now
    // Whether what came of the latest change is still to be told; to be asked from now on
    std::function<bool()> Awaits() const;

private:
    bool IsOwn(const NetworkMessage& message) const;
    template<class Message> bool Keep(const NetworkMessage& message);
    void OnPong(uint16_t sequence);
    void WaitForPong();
    void TellAll();

    ClientContext* _client = nullptr;
    const KitManager* _kits = nullptr;
    uint16_t _latest = 0, _heard = 0; // changes: the latest one, and the latest that the server has heard of
    std::optional<bool> _knowsPings;  // the server; an older one does not
    TaskHandle _patience;
    std::vector<std::shared_ptr<NetworkMessage>> _waiting;
};

}
