// The messages between client and game server, one plain struct for each.
//
//     transport.Send(NetworkMessageLineCast{.SenderEntityID = boat});
//
// Don't change a message after sending it: its body is created only once, so the change may not be sent.
#pragma once

#include "model/wire_enums.h"
#include "protocol/byte_stream.h"

#include <map>

namespace tidewake {

class NetworkMessage {
public:
    NetworkMessageType GetMessageType() const { return _type; }
    std::string_view TypeName() const;                  // such as "LineCast"
    template<class Message> const Message* As() const { // null if the message has another type
        return _type == Message::TYPE ? static_cast<const Message*>(this) : nullptr;
    }
    template<class Message> Message* As() { return _type == Message::TYPE ? static_cast<Message*>(this) : nullptr; }

    // Creates the body. For a message that only the server sends, logs an error and returns an empty body.
    std::vector<uint8_t> Serialize();
    const std::vector<uint8_t>& GetBytes(); // returns the body, which is created only once
    int64_t Size();                         // size in a packet, in bytes; 0 if only the server can send the message
    int64_t Write(ByteWriter& writer);      // returns Size()
    void Read(ByteReader& reader);          // throws a ReadError if the body is damaged

    // Creates an empty message of this type. Returns null for the byte that ends a packet, for unknown types, and for a
    // few types that the client never receives.
    static std::shared_ptr<NetworkMessage> CreateMessage(uint8_t type);
    static std::shared_ptr<NetworkMessage> ReadMessage(ByteReader& reader); // null at the end and at unknown types

protected:
    explicit NetworkMessage(NetworkMessageType type) : _type(type) {}

private:
    NetworkMessageType _type;
    std::vector<uint8_t> _bytes;
};

// The base class of each message. In Slots, a message lists its fields in the order of wire.fbs. Fields that are sent
// in another form are wrapped in one of the structs below.
template<NetworkMessageType CODE> struct MessageOf : NetworkMessage {
    static constexpr NetworkMessageType TYPE = CODE;

    MessageOf() : NetworkMessage(CODE) {}
    void Slots(auto& slots) { slots(); }
};

// One coordinate, sent in steps of 1/256 world unit. A Vec2 needs no wrapper, because it is always sent like this.
struct Coordinate {
    float& Value;
};
struct Hundredths {
    float& Value;
};
// Sent as the server's time, in nanoseconds since 1970. The client converts this to an offset: how far the server's
// clock is ahead of this device's, in steps of 100 ns.
struct ServerClock {
    int64_t& Offset;
};
struct CollectionRatings {
    std::map<Rarity, Rating>& ByRarity;
    std::map<Element, Rating>& ByElement;
};
struct Unused {};

}
