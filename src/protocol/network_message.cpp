#include "protocol/network_message.h"

#include "common/crc.h"
#include "common/game_version.h"
#include "engine/log.h"
#include "protocol/activity_messages.h"
#include "protocol/bait_messages.h"
#include "protocol/body_reader.h"
#include "protocol/body_writer.h"
#include "protocol/chat_messages.h"
#include "protocol/chest_messages.h"
#include "protocol/entity_messages.h"
#include "protocol/fish_book_messages.h"
#include "protocol/fishing_messages.h"
#include "protocol/goods_messages.h"
#include "protocol/kit_messages.h"
#include "protocol/session_messages.h"

namespace tidewake {

namespace {

#pragma clang diagnostic ignored "-Wc23-extensions"
constexpr char BODIES[] = {
#embed "wire.fbs"
};
#define TEXT(CODE, NAME, SENDER) #CODE #NAME
constexpr uint16_t SUM = CRC::CRC16(NETWORK_MESSAGES(TEXT)) ^ CRC::CRC16({BODIES, sizeof BODIES});
#undef TEXT
static_assert(SUM == GameVersion::MESSAGES, "The messages have changed: common/game_version.h says what to do");

// The functions that handle messages of one type.
struct Kind {
    std::string_view Name;
    std::shared_ptr<NetworkMessage> (*Create)() = nullptr;
    void (*Read)(NetworkMessage& message, ByteReader& reader) = nullptr;
    std::vector<uint8_t> (*Serialize)(NetworkMessage& message) = nullptr; // null if the client never sends this type
};

template<class Message, class Table, MessageSender SENDER> constexpr Kind KindOf(std::string_view name) {
    Kind kind{.Name = name};
    kind.Create = []() -> std::shared_ptr<NetworkMessage> { return std::make_shared<Message>(); };
    kind.Read = [](NetworkMessage& base, ByteReader& reader) {
        auto& message = static_cast<Message&>(base);
        auto& table = ReadTable<Table>(reader);
        auto slots = [&](auto&&... fields) { BodyReader().Read(table, fields...); };
        message.Slots(slots);
        if constexpr (requires { message.AfterReading(); }) message.AfterReading();
    };
    if constexpr (SENDER != MessageSender::Server)
        kind.Serialize = [](NetworkMessage& base) {
            BodyWriter writer;
            auto slots = [&](auto&&... fields) { writer.Write<Table>(fields...); };
            static_cast<Message&>(base).Slots(slots);
            return writer.Take();
        };
    return kind;
}

constexpr std::array<Kind, 256> KINDS = [] {
    std::array<Kind, 256> all;
#define KIND(CODE, NAME, SENDER)                                           \
    static_assert(NetworkMessage##NAME::TYPE == NetworkMessageType::NAME); \
    all[CODE] = KindOf<NetworkMessage##NAME, wire::Message##NAME, MessageSender::SENDER>(#NAME);
    NETWORK_MESSAGES(KIND)
#undef KIND

    // The client can't receive these types: it stops reading the packet there, as at an unknown type. Earlier versions
    // of the game do the same, so don't change this list.
    for (auto type : {NetworkMessageType::ClientCameraInfo, NetworkMessageType::FishBookRequest,
                      NetworkMessageType::GoodsInventoryRequest, NetworkMessageType::MeteoStatusRequest,
                      NetworkMessageType::KitInventoryRequest, NetworkMessageType::ProductKitOffersRequest})
        all[size_t(type)].Create = nullptr;
    return all;
}();

const Kind& KindOf(NetworkMessageType type) { return KINDS[size_t(type)]; }

}

std::string_view NetworkMessage::TypeName() const { return KindOf(_type).Name; }

std::vector<uint8_t> NetworkMessage::Serialize() {
    if (auto serialize = KindOf(_type).Serialize) return serialize(*this);
    LogError("Serialize() not implemented for type NetworkMessage" + std::string(TypeName()));
    return {};
}

const std::vector<uint8_t>& NetworkMessage::GetBytes() {
    if (_bytes.empty()) _bytes = Serialize();
    return _bytes;
}

int64_t NetworkMessage::Size() { return GetBytes().empty() ? 0 : int64_t(GetBytes().size()) + 3; }

int64_t NetworkMessage::Write(ByteWriter& writer) {
    writer.WriteMessage(_type, GetBytes());
    return Size();
}

void NetworkMessage::Read(ByteReader& reader) { KindOf(_type).Read(*this, reader); }

std::shared_ptr<NetworkMessage> NetworkMessage::CreateMessage(uint8_t type) {
    if (auto create = KINDS[type].Create) return create();
    if (type != uint8_t(NetworkMessageType::EOP)) LogWarning("Received unknown message code: " + std::to_string(type));
    return nullptr;
}

std::shared_ptr<NetworkMessage> NetworkMessage::ReadMessage(ByteReader& reader) {
    auto message = CreateMessage(reader.ReadByte());
    if (message) message->Read(reader);
    return message;
}

}
