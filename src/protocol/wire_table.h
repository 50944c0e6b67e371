// The generated tables of all message bodies, and how one gets out of and into a frame. Heavy: for few sources.
#pragma once

#include "protocol/byte_stream.h"
#include "protocol/wire_generated.h"

namespace tidewake {

// The next body of the frame, checked: none of its texts and lists reaches beyond it. Valid until the next one is read.
template<class Table> const Table& ReadTable(ByteReader& reader) {
    auto body = reader.ReadBody();
    if (!flatbuffers::Verifier(body.data(), body.size()).VerifyBuffer<Table>(nullptr))
        throw ReadError("Damaged message");
    return *flatbuffers::GetRoot<Table>(body.data());
}

// WriteTable(frame, NetworkMessageType::EntityDespawn, [&](auto& builder) { return
// wire::CreateMessageEntityDespawn(builder, id); })
template<class Create> void WriteTable(ByteWriter& writer, NetworkMessageType type, Create create) {
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(create(builder));
    writer.WriteMessage(type, builder.GetBufferSpan());
}

}
