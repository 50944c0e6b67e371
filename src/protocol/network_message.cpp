#include "protocol/network_message.h"

#include "common/enum_util.h"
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

// What can be done with a message of one type.
struct Kind {
    NetworkMessageType Type = NetworkMessageType::EOP;
    std::string_view Name;
    std::shared_ptr<NetworkMessage> (*Create)() = nullptr;
    void (*Read)(NetworkMessage& message, ByteReader& reader) = nullptr;
    std::vector<uint8_t> (*Serialize)(NetworkMessage& message) = nullptr; // none: the client never sends it
};

template<class Message, class Table> constexpr Kind KindOf() {
    Kind kind;
    kind.Type = Message::TYPE;
    kind.Name = detail::EnumeratorName<Message::TYPE>();
    kind.Create = []() -> std::shared_ptr<NetworkMessage> { return std::make_shared<Message>(); };
    kind.Read = [](NetworkMessage& base, ByteReader& reader) {
        auto& message = static_cast<Message&>(base);
        auto& table = ReadTable<Table>(reader);
        auto slots = [&](auto&&... fields) { BodyReader().Read(table, fields...); };
        message.Slots(slots);
        if constexpr (requires { message.AfterReading(); }) message.AfterReading();
    };
    if constexpr (Message::CLIENT_SENDS)
        kind.Serialize = [](NetworkMessage& base) {
            BodyWriter writer;
            auto slots = [&](auto&&... fields) { writer.Write<Table>(fields...); };
            static_cast<Message&>(base).Slots(slots);
            return writer.Take();
        };
    return kind;
}

constexpr std::array<Kind, 256> ByCode(const auto&... kinds) {
    std::array<Kind, 256> all;
    ((all[size_t(kinds.Type)] = kinds), ...);

    // Only the client sends these, and none comes back.
    for (auto type : {NetworkMessageType::ClientCameraInfo, NetworkMessageType::FishBookRequest,
                      NetworkMessageType::GoodsInventoryRequest, NetworkMessageType::MeteoStatusRequest,
                      NetworkMessageType::KitInventoryRequest, NetworkMessageType::ProductKitOffersRequest})
        all[size_t(type)].Create = nullptr;
    return all;
}

#define MESSAGE(NAME) KindOf<NetworkMessage##NAME, wire::Message##NAME>()
constexpr std::array<Kind, 256> KINDS = ByCode(
    MESSAGE(ClientRegister), MESSAGE(GameInit), MESSAGE(ClientDisconnect), MESSAGE(ClientQuit),
    MESSAGE(ClientInfoRequest), MESSAGE(ClientInfoUpdate), MESSAGE(ClientCameraInfo), MESSAGE(ClientInput),
    MESSAGE(Ping), MESSAGE(Pong), MESSAGE(DebugDrawLine),

    MESSAGE(EntitySpawn), MESSAGE(EntityDespawn), MESSAGE(EntityUpdate), MESSAGE(EntityRequest), MESSAGE(SyncEntities),
    MESSAGE(DecoratorSpawn), MESSAGE(DecoratorDespawn), MESSAGE(DecoratorRequest), MESSAGE(SyncFisherAnimation),
    MESSAGE(PlayerOccupationSync),

    MESSAGE(LineCast), MESSAGE(LineBroken), MESSAGE(FishHooked), MESSAGE(HookCollected), MESSAGE(FishCollected),
    MESSAGE(FishSpawn), MESSAGE(FishStatusUpdate), MESSAGE(SpecialFishAppeared), MESSAGE(MeteoStatusRequest),
    MESSAGE(MeteoStatusUpdate), MESSAGE(FishUpgrade),

    MESSAGE(FishBookRequest), MESSAGE(FishBookUpdate), MESSAGE(CollectionStateRequest), MESSAGE(CollectionStateReply),
    MESSAGE(CollectionRedeemRequest), MESSAGE(CollectionRedeemReply),

    KindOf<NetworkMessageChatMessage, wire::MessageChat>(), KindOf<NetworkMessageEmoteMessage, wire::MessageEmote>(),
    MESSAGE(TutorialCompleted), MESSAGE(TutorialUpdate),

    MESSAGE(GoodsInventoryRequest), MESSAGE(GoodsInventoryUpdate), MESSAGE(ProductBuyRequest), MESSAGE(ProductBuyReply),
    MESSAGE(ProductKitOffersRequest), MESSAGE(ProductKitOffersReply), MESSAGE(BecomeVIP),

    MESSAGE(BaitEquip), MESSAGE(BaitMultiplierRequest), MESSAGE(PowerUpUse), MESSAGE(PowerUpActivated),
    MESSAGE(AdRewardRequest), MESSAGE(AdRewardReply), MESSAGE(AdRewardOpenSlotRequest),

    MESSAGE(KitActionRequest), MESSAGE(KitInventoryRequest), MESSAGE(KitInventoryUpdate), MESSAGE(KitLoadoutUpdate),
    MESSAGE(KitDataUpdate),

    MESSAGE(ChestOpenRequest), MESSAGE(ChestOpenReply), MESSAGE(ChestSlotsStatusRequest),
    MESSAGE(ChestSlotsStatusReply), MESSAGE(ChestSlotActionRequest), MESSAGE(CheckInUpdate),

    MESSAGE(ActivityRequest), MESSAGE(ActivityUpdate), MESSAGE(MissionStateRequest), MESSAGE(MissionStateUpdate),
    MESSAGE(MissionActionRequest), MESSAGE(LeaderboardRefreshed), MESSAGE(InboxOpenRequest), MESSAGE(InboxOpenReply),
    MESSAGE(InboxRefresh));
#undef MESSAGE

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
