// The generated tables of all message bodies, and how one gets out of and into a frame. Heavy: for few sources.
#pragma once

#include "common/enum_util.h"
#include "model/wire_records.h"
#include "protocol/byte_stream.h"
#include "protocol/wire_generated.h"

namespace wire { // as their codes are named
using MessageChatMessage = MessageChat;
using MessageEmoteMessage = MessageEmote;
}

namespace tidewake {

// The next body of the frame, checked: none of its texts and lists reaches beyond it. Valid until the next one is read.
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

// Reads the next body and hands it to the one of these functions that takes its table. There must be one for all that
// the client sends; what else comes is read past.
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

// WriteTable(frame, [&](auto& builder) { return wire::CreateMessageEntityDespawn(builder, id); }): the body says which
// message it is.
template<class Create> void WriteTable(ByteWriter& writer, Create create) {
    flatbuffers::FlatBufferBuilder builder;
    auto body = create(builder);
    builder.Finish(body);
    writer.WriteMessage(CodeOf(body), builder.GetBufferSpan());
}

// What a player wears travels in one field a slot: the hat, GoodsType::Hat, in "hat_id".
static_assert(std::ranges::equal(GEAR_SLOTS, wire::KitLoadoutData::Traits::field_names,
                                 [](GoodsType slot, std::string_view field) {
                                     std::string_view name = EnumUtil::Name(slot); // they differ in the first letter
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
