// Reads and writes message bodies, using the code that is generated from wire.fbs. That code is large, so include this
// header only where you need it.
#pragma once

#include "common/enum_util.h"
#include "model/wire_records.h"
#include "protocol/byte_stream.h"
#include "protocol/wire_generated.h"

// Aliases for the two tables whose names don't match their message types. The name of every
// other table is "Message" followed by its message type.
namespace wire {
using MessageChatMessage = MessageChat;
using MessageEmoteMessage = MessageEmote;
}

namespace tidewake {

// Reads the next body and checks that all its parts lie inside it. The result is valid until the next body is read.
template<class Table> const Table& ReadTable(ByteReader& reader) {
    auto body = reader.ReadBody();
    if (!flatbuffers::Verifier(body.data(), body.size()).VerifyBuffer<Table>(nullptr))
        throw ReadError("Damaged message");
    return *flatbuffers::GetRoot<Table>(body.data());
}

template<class Table> constexpr NetworkMessageType CodeOf(flatbuffers::Offset<Table>) {
#define CODE(NUMBER, NAME, SENDER) \
    if constexpr (std::is_same_v<Table, wire::Message##NAME>) return NetworkMessageType::NAME;
    NETWORK_MESSAGES(CODE)
#undef CODE
}

template<class Table, bool MUST_BE_ANSWERED> void AnswerBody(ByteReader& reader, const auto& answer) {
    constexpr bool IS_ANSWERED = std::is_invocable_v<decltype(answer), const Table&>;
    static_assert(IS_ANSWERED || !MUST_BE_ANSWERED, "The client sends this message, and nobody answers");
    if constexpr (IS_ANSWERED)
        answer(ReadTable<Table>(reader));
    else
        reader.ReadBody();
}

// Reads the next body and passes it to the function that takes a table of its type. If there is no such function, skips
// the body. For a message that the client sends, a missing function is a compile error.
template<class... Answers> void AnswerMessage(NetworkMessageType type, ByteReader& reader, Answers... answers) {
    struct : Answers... {
        using Answers::operator()...;
    } answer{answers...};
    switch (type) {
#define ANSWER(CODE, NAME, SENDER) \
    case NetworkMessageType::NAME: \
        return AnswerBody<wire::Message##NAME, ClientSends(MessageSender::SENDER)>(reader, answer);
        NETWORK_MESSAGES(ANSWER)
#undef ANSWER
    default: reader.ReadBody();
    }
}

// Writes a message. The type of the body decides which message it is:
//
//     WriteTable(frame, [&](auto& builder) { return wire::CreateMessageEntityDespawn(builder, id); });
template<class Create> void WriteTable(ByteWriter& writer, Create create) {
    flatbuffers::FlatBufferBuilder builder;
    auto body = create(builder);
    builder.Finish(body);
    writer.WriteMessage(CodeOf(body), builder.GetBufferSpan());
}

// KitLoadoutData has one field for each gear slot, such as "hat_id" for GoodsType::Hat.
static_assert(std::ranges::equal(GEAR_SLOTS, wire::KitLoadoutData::Traits::field_names,
                                 [](GoodsType slot, std::string_view field) {
                                     std::string_view name = EnumUtil::Name(slot); // the first letters differ in case
                                     return field.substr(1, name.size() - 1) == name.substr(1) &&
                                            field.substr(name.size()) == "_id";
                                 }),
              "KitLoadoutData in wire.fbs has a field for each of GEAR_SLOTS, in the same order");

inline wire::KitLoadoutData ToWire(const NetworkKitLoadoutData& kits) {
    return std::apply([&](auto... slots) { return wire::KitLoadoutData(kits[slots]...); }, GEAR_SLOTS);
}

inline NetworkKitLoadoutData FromWire(const wire::KitLoadoutData& data) {
    NetworkKitLoadoutData kits;
    [&]<size_t... SLOT>(std::index_sequence<SLOT...>) {
        ((kits[GEAR_SLOTS[SLOT]] = data.get_field<SLOT>()), ...);
    }(std::make_index_sequence<GEAR_SLOTS.size()>());
    return kits;
}

}
