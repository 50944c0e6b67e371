// Reads the body of a received message into plain fields.
#pragma once

#include "common/date_time.h"
#include "model/fixed_point.h"
#include "model/goods_inventory.h"
#include "model/wire_records.h"
#include "protocol/network_message.h"
#include "protocol/wire_table.h"

namespace tidewake {

struct RedeemRatingUtil {
    static std::map<Rarity, Rating> ToRarityDict(const wire::RedeemedRating& ratings) {
        return ToDict<Rarity>(ratings.rarity(), 0);
    }
    static std::map<Element, Rating> ToSpecialDict(const wire::RedeemedRating& ratings) {
        return ToDict<Element>(ratings.special(), 1); // there is no collection for Element::None
    }

private:
    template<class Key> static std::map<Key, Rating> ToDict(const flatbuffers::Vector<int8_t>* ratings, uint8_t first) {
        std::map<Key, Rating> dict;
        for (size_t i = 0; ratings && i < ratings->size(); ++i)
            if (uint8_t(i) >= first) dict[Key(i)] = Rating(ratings->Get(uint32_t(i)));
        return dict;
    }
};

class BodyReader {
public:
    // Reads each slot of a table or struct into the field at the same position.
    template<class Table> void Read(const Table& from, auto&&... fields) {
        static_assert(sizeof...(fields) == Table::Traits::fields_number);
        if constexpr (sizeof...(fields) > 0)
            [&]<size_t... SLOT>(std::index_sequence<SLOT...>) {
                (Take(from.template get_field<SLOT>(), fields), ...);
            }(std::index_sequence_for<decltype(fields)...>());
    }

private:
    // Numbers and enumerations
    template<class Value, class Field>
        requires std::is_arithmetic_v<Value> && (std::is_arithmetic_v<Field> || std::is_enum_v<Field>)
    void Take(Value value, Field& field) {
        static_assert(std::is_floating_point_v<Value> == std::is_floating_point_v<Field>);
        field = Field(value);
    }
    void Take(float size, float& field) {
        if (!(std::abs(size) <= NetworkMessageUtil::WIDTH)) throw ReadError("A message has an impossible size");
        field = size;
    }
    void Take(int16_t value, Coordinate field) { field.Value = NetworkMessageUtil::NetToPos(value); }
    void Take(uint8_t value, Hundredths field) { field.Value = float(value) / 100; }
    void Take(uint32_t value, DateTime& field) { field = DateTime::FromUnixSeconds(value); }
    void Take(int64_t nanoseconds, ServerClock field) {
        field.Offset = TICKS_AT_1970 + nanoseconds / 100 - Clock::UtcTicks();
    }
    void Take(uint16_t, Unused) {}

    // Structs. A missing struct is an error.
    template<class Struct, class Field>
        requires std::is_class_v<Field>
    void Take(const Struct* value, Field& field) {
        if (!value) throw ReadError("A message lacks a field");
        Take(*value, field);
    }
    void Take(const wire::Vec2& value, Vec2& field) { Read(value, Coordinate{field.X}, Coordinate{field.Y}); }
    void Take(const wire::SyncEntityState& value, EntityState& field) {
        uint8_t rotation;
        Read(value, field.EntityId, field.Sequence, field.Position, rotation);
        field.Rotation = NetworkMessageUtil::NetToRot(rotation);
    }
    void Take(const wire::FishBookEntry& value, FishBookEntryProfile& field) {
        uint16_t countAndLevel;
        Read(value, field.HashedId, countAndLevel, field.Scale);
        field.Count = countAndLevel >> 4;
        field.Level = countAndLevel & 15;
    }
    void Take(const wire::SyncGoodsItem& value, GoodsItem& field) {
        Read(value, field.GoodsType, field.ID, field.Amount);
        if (field.Amount < 0) throw ReadError("A message gives less than nothing");
    }
    void Take(const wire::SyncGoodsState& value, GoodsItem& field) { Read(value, field.ID, field.Amount); }
    void Take(const wire::ProductKitOfferData& value, NetworkKitOffer& field) {
        Read(value, field.ProductHashedID, field.KitID);
    }
    void Take(const wire::EffectData& value, NetworkEffectData& field) { Read(value, field.HashedID, field.Level); }
    void Take(const wire::KitLoadoutData& value, NetworkKitLoadoutData& field) { field = FromWire(value); }
    void Take(const wire::SlotState& value, SlotState& field) {
        Read(value, field.UnlockTimeSecs, field.Status, field.ChestHashedID);
    }
    void Take(const wire::MissionStateData& value, NetworkMissionStateData& field) {
        Read(value, field.ID, field.RedeemedLevel, field.Data);
    }

    // Tables. If the table is missing, the field keeps its value.
    void Take(const wire::PlayerConfig* value, PlayerConfig& field) {
        if (value)
            Read(*value, field.UID, field.BoatEntityID, field.FisherPower, field.XP, field.TutorialStates,
                 field.CurrentOccupation, field.BaitMultiplier, field.FrameID);
    }
    void Take(const wire::KitData* value, NetworkKitData& field) {
        Read(*value, field.ID, field.GearHashedID, field.Effects, field.Attributes);
    }
    void Take(const wire::ActivityEntry* value, ActivityEntry& field) { Read(*value, field.UID, field.Score); }
    void Take(const wire::RedeemedRating* value, CollectionRatings field) {
        if (!value) return;
        field.ByRarity = RedeemRatingUtil::ToRarityDict(*value);
        field.ByElement = RedeemRatingUtil::ToSpecialDict(*value);
    }

    // Texts and lists. If the text or list is missing, the field stays empty.
    void Take(const flatbuffers::String* value, std::string& field) {
        if (!value) return;
        Spend(value->size());
        field.assign(value->data(), value->size());
    }
    void Take(const flatbuffers::String* value, std::optional<std::string>& field) {
        if (value) Take(value, field.emplace());
    }
    template<class Element, class Record>
    void Take(const flatbuffers::Vector<Element>* value, std::vector<Record>& field) {
        if (!value || !value->size()) return; // an empty list has no elements whose alignment could be wrong
        // The verifier checks the alignment of a list's length field, but not that of the elements, which may need a
        // larger one.
        using Stored = std::remove_pointer_t<Element>;
        if (reinterpret_cast<uintptr_t>(value->Data()) % alignof(Stored)) throw ReadError("Damaged message");
        Spend(value->size() * sizeof(Record));
        field.reserve(value->size());
        for (auto element : *value) Take(element, field.emplace_back());
    }
    void Take(const flatbuffers::Vector<const wire::SyncGoodsItem*>* value, GoodsInventory& field) {
        std::vector<GoodsItem> items;
        Take(value, items);
        field = GoodsInventory(items);
    }

    // Several fields of a message may refer to the same text or list in its bytes. Without a limit, a message of 64 KB
    // could expand to hundreds of megabytes.
    void Spend(size_t bytes) {
        if (bytes > _left) throw ReadError("A message unfolds without end");
        _left -= bytes;
    }

    size_t _left = 4 << 20;
};

}
