// What client and game server tell each other: one plain struct a message.
//
//     transport.Send(NetworkMessageLineCast{.SenderEntityID = boat});
//
// Build it, send it, forget it: the body is made once, and a field changed later does not reach the wire.
#pragma once

#include "model/wire_enums.h"
#include "protocol/byte_stream.h"

#include <map>

namespace tidewake {

class NetworkMessage {
public:
    NetworkMessageType GetMessageType() const { return _type; }
    std::string_view TypeName() const;                  // "LineCast"
    template<class Message> const Message* As() const { // nothing when it is another message
        return _type == Message::TYPE ? static_cast<const Message*>(this) : nullptr;
    }
    template<class Message> Message* As() { return _type == Message::TYPE ? static_cast<Message*>(this) : nullptr; }

    // The body for the wire; empty, with an error in the log, for a message that only the server sends.
    std::vector<uint8_t> Serialize();
    const std::vector<uint8_t>& GetBytes(); // the same, made once
    int64_t Size();                         // in a packet; 0 without a body
    int64_t Write(ByteWriter& writer);      // answers the same
    void Read(ByteReader& reader);          // throws a ReadError

    // An empty message of that type; nothing at the end of a packet and for what no client receives.
    static std::shared_ptr<NetworkMessage> CreateMessage(uint8_t type);
    static std::shared_ptr<NetworkMessage> ReadMessage(ByteReader& reader); // nothing at the end

protected:
    explicit NetworkMessage(NetworkMessageType type) : _type(type) {}

private:
    NetworkMessageType _type;
    std::vector<uint8_t> _bytes;
};

// What every message is derived from. Slots names its fields in the order of the schema, wrapped where they travel in
// another form (see below).
template<NetworkMessageType CODE> struct MessageOf : NetworkMessage {
    static constexpr NetworkMessageType TYPE = CODE;

    MessageOf() : NetworkMessage(CODE) {}
    void Slots(auto& slots) { slots(); }
};

struct Coordinate { // in 1/256 of a world unit; a Vec2 needs no wrapping
    float& Value;
};
struct Hundredths {
    float& Value;
};
struct ServerClock { // nanoseconds since 1970 on the wire; here how far the server is ahead, in steps of 100 ns
    int64_t& Offset;
};
struct CollectionRatings {
    std::map<Rarity, Rating>& ByRarity;
    std::map<Element, Rating>& ByElement;
};
struct Unused {};

}
