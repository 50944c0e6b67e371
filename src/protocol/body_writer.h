// Writes the body of a message that the client sends. Texts and lists come first, then the slots in order, so the same
// message always results in the same bytes.
#pragma once

#include "model/fixed_point.h"
#include "model/wire_records.h"
#include "protocol/network_message.h"
#include "protocol/wire_table.h"

namespace tidewake {

class BodyWriter {
public:
    template<class Table> void Write(const auto&... fields) {
        static_assert(sizeof...(fields) == Table::Traits::fields_number);
        [&]<size_t... SLOT>(std::index_sequence<SLOT...>) {
            Offset places[] = {0, Place(fields)...};
            auto start = _builder.StartTable();
            (Add<Table, SLOT>(fields, places[1 + SLOT]), ...);
            _builder.Finish(flatbuffers::Offset<Table>(_builder.EndTable(start)));
        }(std::index_sequence_for<decltype(fields)...>());
    }

    std::vector<uint8_t> Take() const {
        auto body = _builder.GetBufferSpan();
        return {body.begin(), body.end()};
    }

private:
    using Offset = flatbuffers::Offset<void>;

    // Writes a text or a list, which is stored outside the table, and returns its offset. Lists are written in reverse
    // order, which makes no difference to the server. Returns 0 for all other fields.
    Offset Place(const auto&) { return 0; }
    Offset Place(const std::string& text) { return _builder.CreateString(text).o; }
    Offset Place(const std::optional<std::string>& text) { return text ? Place(*text) : 0; }
    Offset Place(const std::vector<uint16_t>& ids) {
        return _builder.CreateVector(std::vector(ids.rbegin(), ids.rend())).o;
    }
    Offset Place(const std::vector<EntityState>& states) {
        std::vector<wire::SyncEntityState> structs;
        for (size_t i = states.size(); i-- > 0;)
            structs.emplace_back(states[i].EntityId, states[i].Sequence, Struct(states[i].Position),
                                 NetworkMessageUtil::RotToNet(states[i].Rotation));
        return _builder.CreateVectorOfStructs(structs).o;
    }

    template<class Field>
        requires std::is_arithmetic_v<Field> || std::is_enum_v<Field>
    static Field Number(Field field) {
        return field;
    }
    static int16_t Number(Coordinate field) { return NetworkMessageUtil::PosToNet(field.Value); }
    static int Number(Unused) { return 0; }

    static wire::Vec2 Struct(Vec2 position) {
        return {NetworkMessageUtil::PosToNet(position.X), NetworkMessageUtil::PosToNet(position.Y)};
    }
    static wire::KitLoadoutData Struct(const NetworkKitLoadoutData& kits) { return ToWire(kits); }

    // If a number is too large, only its low bits are written. Zeros aren't written at all.
    template<class Table, size_t SLOT> void Add(const auto& field, Offset place) {
        constexpr flatbuffers::voffset_t NAME = 4 + 2 * SLOT;
        if constexpr (requires { Number(field); }) {
            using Value = typename Table::Traits::template FieldType<SLOT>;
            _builder.AddElement(NAME, Value(Number(field)), Value(0));
        } else if constexpr (requires { Struct(field); }) {
            auto value = Struct(field);
            _builder.AddStruct(NAME, &value);
        } else {
            _builder.AddOffset(NAME, place);
        }
    }

    flatbuffers::FlatBufferBuilder _builder{32};
};

}
