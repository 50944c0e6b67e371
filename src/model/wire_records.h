// Plain records that messages contain, and that the client and the server also use elsewhere.
#pragma once

#include "engine/vector.h"
#include "model/gear_set.h"

namespace tidewake {

// Where an entity was at one tick of the client or server that simulates it.
struct EntityState {
    uint32_t EntityId = 0;
    uint16_t Sequence = 0; // number of the tick; wraps around
    Vec2 Position;         // in the world
    float Rotation = 0;    // degrees

    bool operator==(const EntityState&) const = default;
};

// What everybody in a room knows about one player.
struct PlayerConfig {
    std::string UID;
    uint32_t BoatEntityID = 0;
    uint16_t FisherPower = 0;
    uint16_t XP = 0;
    uint32_t TutorialStates = 0; // bit n is set if the tutorial with number n is completed
    PlayerOccupation CurrentOccupation = PlayerOccupation::None;
    uint16_t BaitMultiplier = 0;
    uint16_t FrameID = 0;

    bool operator==(const PlayerConfig&) const = default;
};

// One species in a player's fish book.
struct FishBookEntryProfile {
    uint16_t HashedId = 0;
    float Scale = 0; // size factor of the largest fish caught; 0 if none was caught
    int Count = 0;   // fish caught and not yet spent on upgrades
    int Level = 0;

    bool operator==(const FishBookEntryProfile&) const = default;
};

struct NetworkEffectData {
    uint16_t HashedID = 0;
    uint8_t Level = 0;

    bool operator==(const NetworkEffectData&) const = default;
};

// One piece of gear with its effects.
struct NetworkKitData {
    uint64_t ID = 0;
    uint16_t GearHashedID = 0;
    std::vector<NetworkEffectData> Effects;
    KitAttributeFlag Attributes = KitAttributeFlag::None;

    bool operator==(const NetworkKitData&) const = default;
};

using NetworkKitLoadoutData = GearSet<uint64_t>; // the ids of the kits that a player has equipped

// A kit that the shop offers at the moment.
struct NetworkKitOffer {
    uint16_t ProductHashedID = 0;
    uint64_t KitID = 0;

    bool operator==(const NetworkKitOffer&) const = default;
};

struct SlotState {
    static constexpr int COUNT = 4; // chest slots per player

    uint32_t UnlockTimeSecs = 0; // when the chest unlocks, in seconds since 1970 UTC; 0 if unlocking hasn't started
    SlotStatus Status = SlotStatus::Empty;
    uint16_t ChestHashedID = 0;

    bool operator==(const SlotState&) const = default;
};

struct NetworkMissionStateData {
    uint16_t ID = 0;
    int RedeemedLevel = 0; // tiers already redeemed
    int Data = 0;          // the progress

    bool operator==(const NetworkMissionStateData&) const = default;
};

// One entry in an activity's ranking.
struct ActivityEntry {
    std::string UID;
    int Score = 0;

    bool operator==(const ActivityEntry&) const = default;
};

}
