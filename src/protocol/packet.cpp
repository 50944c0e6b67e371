#include "protocol/packet.h"

#include "engine/log.h"

namespace tidewake {

bool Packet::TryAddMessage(std::shared_ptr<NetworkMessage> m) {
    int64_t size = m->Size();
    if (size == 0) return true;
    if (_payloadSize + size + 1 > LARGEST) {
        if (IsEmpty())
            LogError("Message dropped because it is too big to be ever sent, message type is " +
                     std::string(m->TypeName()));
        return false;
    }
    _payloadSize += size;
    _messages.push_back(std::move(m));
    return true;
}

int64_t Packet::Write(ByteWriter& writer) const {
    for (auto& message : _messages) message->Write(writer);
    writer.WriteByte(uint8_t(NetworkMessageType::EOP));
    return int64_t(writer.Position());
}

}
