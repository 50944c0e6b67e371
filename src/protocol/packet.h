// A packet of messages from the client to the server, sent as one binary WebSocket frame.
#pragma once

#include "protocol/network_message.h"

namespace tidewake {

class Packet {
public:
    static constexpr int64_t LARGEST = 1200; // bytes

    // Returns false if the message doesn't fit. If the packet is empty, also logs an error, because the message can
    // never be sent. Ignores a message that only the server can send, and returns true.
    bool TryAddMessage(std::shared_ptr<NetworkMessage> m);
    int64_t Write(ByteWriter& writer) const;
    int64_t Size() const { return _payloadSize + 1; } // with the end byte
    bool IsEmpty() const { return _messages.empty(); }

private:
    std::vector<std::shared_ptr<NetworkMessage>> _messages;
    int64_t _payloadSize = 0;
};

}
