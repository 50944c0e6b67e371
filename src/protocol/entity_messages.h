// These messages keep a room's entities and decorators the same on all clients. A decorator is attached to an entity:
// for example, a hook that a fish has torn off stays on the fish.
#pragma once

#include "model/wire_records.h"
#include "protocol/network_message.h"

namespace tidewake {

struct NetworkMessageEntitySpawn : MessageOf<NetworkMessageType::EntitySpawn> {
    uint32_t EntityId = 0;
    uint64_t OwnerId = 0; // the client that simulates the entity; 0: the server
    EntityKind Kind = EntityKind::None;
    uint16_t Type = 0; // hashed id of a hook's bait or of a boat's gear
    Vec2 Position;

    void Slots(auto& slots) { slots(EntityId, OwnerId, Kind, Type, Position); }
};

struct NetworkMessageEntityDespawn : MessageOf<NetworkMessageType::EntityDespawn> {
    uint32_t EntityId = 0;

    void Slots(auto& slots) { slots(EntityId); }
};

// An entity has a new owner.
struct NetworkMessageEntityUpdate : MessageOf<NetworkMessageType::EntityUpdate> {
    uint32_t EntityId = 0;
    uint64_t OwnerId = 0;

    void Slots(auto& slots) { slots(EntityId, OwnerId); }
};

struct NetworkMessageEntityRequest : MessageOf<NetworkMessageType::EntityRequest> {
    uint32_t EntityId = 0;

    void Slots(auto& slots) { slots(EntityId); }
};

// The current states of entities. Each client sends the states of the entities that it simulates, and receives those of
// all others.
struct NetworkMessageSyncEntities : MessageOf<NetworkMessageType::SyncEntities> {
    std::vector<EntityState> States;

    void Slots(auto& slots) { slots(States); }
};

struct NetworkMessageDecoratorSpawn : MessageOf<NetworkMessageType::DecoratorSpawn> {
    uint32_t DecoratorId = 0;
    uint32_t ParentId = 0; // the entity that the decorator is attached to
    DecoratorKind Kind = DecoratorKind::None;
    uint16_t Type = 0; // hashed id of the bait on the hook

    void Slots(auto& slots) { slots(DecoratorId, ParentId, Kind, Type); }
};

struct NetworkMessageDecoratorDespawn : MessageOf<NetworkMessageType::DecoratorDespawn> {
    uint32_t DecoratorId = 0;

    void Slots(auto& slots) { slots(DecoratorId); }
};

struct NetworkMessageDecoratorRequest : MessageOf<NetworkMessageType::DecoratorRequest> {
    uint32_t DecoratorId = 0;

    void Slots(auto& slots) { slots(DecoratorId); }
};

struct NetworkMessageSyncFisherAnimation : MessageOf<NetworkMessageType::SyncFisherAnimation> {
    uint32_t EntityID = 0; // the boat
    FisherAnimationState State = FisherAnimationState::normal;

    void Slots(auto& slots) { slots(EntityID, State); }
};

struct NetworkMessagePlayerOccupationSync : MessageOf<NetworkMessageType::PlayerOccupationSync> {
    PlayerOccupation CurrentOccupation = PlayerOccupation::None;

    void Slots(auto& slots) { slots(CurrentOccupation); }
};

}
