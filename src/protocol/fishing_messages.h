// Fishing, from the cast to the catch, and the weather.
#pragma once

#include "model/wire_records.h"
#include "protocol/network_message.h"

namespace tidewake {

struct NetworkMessageLineCast : MessageOf<NetworkMessageType::LineCast> {
    uint32_t SenderEntityID = 0; // the boat
    int BaitMultiplier = 0;      // filled in by the server

    void Slots(auto& slots) { slots(SenderEntityID, BaitMultiplier); }
};

struct NetworkMessageLineBroken : MessageOf<NetworkMessageType::LineBroken> {
    uint32_t HookEntityID = 0;

    void Slots(auto& slots) { slots(HookEntityID); }
};

// A fish has bitten.
struct NetworkMessageFishHooked : MessageOf<NetworkMessageType::FishHooked> {
    uint32_t HookEntityID = 0;
    uint32_t HookedEntityID = 0; // the fish
    int Damage = 0;              // hit points that the fish loses
    float ScaleBonus = 0;
    bool CriticalHit = false;

    void Slots(auto& slots) { slots(HookEntityID, HookedEntityID, Damage, Hundredths{ScaleBonus}, CriticalHit); }
};

// The hook is back at the boat.
struct NetworkMessageHookCollected : MessageOf<NetworkMessageType::HookCollected> {
    uint32_t HookEntityID = 0;
    uint32_t HookedEntityID = 0; // the fish; 0 if the hook is empty

    void Slots(auto& slots) { slots(HookEntityID, HookedEntityID); }
};

struct NetworkMessageFishCollected : MessageOf<NetworkMessageType::FishCollected> {
    uint32_t HookEntityID = 0, FishEntityID = 0;
    float ScaleFactor = 0;
    int SaleValue = 0;  // coins, before SellPlus and Multiplier
    int Multiplier = 0; // multiplies the coins
    int FishScoreIncrease = 0;
    int XPIncrease = 0;
    int SellPlus = 0; // percent added to the sale value

    void Slots(auto& slots) {
        slots(HookEntityID, FishEntityID, ScaleFactor, SaleValue, Multiplier, FishScoreIncrease, XPIncrease, SellPlus);
    }
};

struct NetworkMessageFishSpawn : MessageOf<NetworkMessageType::FishSpawn> {
    uint32_t EntityId = 0;
    uint64_t OwnerId = 0; // the client that simulates the fish; 0: the server
    EntityKind Kind = EntityKind::Fish;
    uint16_t Type = 0; // hashed id of the species
    float ScaleFactor = 0;
    Vec2 Position;
    int HP = 0;

    void Slots(auto& slots) { slots(EntityId, OwnerId, Type, ScaleFactor, Position, HP); }
};

struct NetworkMessageFishStatusUpdate : MessageOf<NetworkMessageType::FishStatusUpdate> {
    uint32_t EntityID = 0;
    int16_t HP = 0;

    void Slots(auto& slots) { slots(EntityID, HP); }
};

struct NetworkMessageSpecialFishAppeared : MessageOf<NetworkMessageType::SpecialFishAppeared> {
    uint16_t FishHashedId = 0;

    void Slots(auto& slots) { slots(FishHashedId); }
};

struct NetworkMessageMeteoStatusRequest : MessageOf<NetworkMessageType::MeteoStatusRequest> {};

// The weather now and next. Times are in seconds since 1970 UTC; 0 means that there is no forecast.
struct NetworkMessageMeteoStatusUpdate : MessageOf<NetworkMessageType::MeteoStatusUpdate> {
    enum MeteoStatus MeteoStatus = MeteoStatus::Dawn;
    enum MeteoStatus MeteoStatusUpcoming1 = MeteoStatus::Dawn;
    uint32_t MeteoStatusUpcoming1StartTime = 0;
    enum MeteoStatus MeteoStatusUpcoming2 = MeteoStatus::Dawn;
    uint32_t MeteoStatusUpcoming2StartTime = 0;

    void Slots(auto& slots) {
        slots(MeteoStatus, MeteoStatusUpcoming1, MeteoStatusUpcoming1StartTime, MeteoStatusUpcoming2,
              MeteoStatusUpcoming2StartTime);
    }
};

struct NetworkMessageFishUpgrade : MessageOf<NetworkMessageType::FishUpgrade> {
    uint16_t FishHashedId = 0;

    void Slots(auto& slots) { slots(FishHashedId); }
};

}
