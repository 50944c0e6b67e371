// One binary frame from the client: as many messages as fit.
#pragma once

#include "protocol/network_message.h"

namespace tidewake {

class Packet {
public:
    static constexpr int64_t LARGEST = 1200; // bytes

    // False: it does not fit, or not even into an empty packet, which is logged. One without a body is taken and
    // dropped.
    bool TryAddMessage(std::shared_ptr<NetworkMessage> m);
    int64_t Write(ByteWriter& writer) const;
    int64_t Size() const { return _payloadSize + 1; } // with the end byte
    bool IsEmpty() const { return _messages.empty(); }

private:
    std::vector<std::shared_ptr<NetworkMessage>> _messages;
    int64_t _payloadSize = 0;
};

}
