#include "app/session/entities/entity_manager.h"

#include "app/session/client_context.h"
#include "app/session/entities/entity_factory.h"
#include "app/session/entities/entity_messages.h"
#include "app/session/game_context.h"

namespace tidewake {

EntityManager& EntityManager::Setup(GameContext& gameContext) {
    _gameContext = &gameContext;
    _factory = &Object().Add<EntityFactory>().Setup(gameContext);
    // Fixed updates measure how fast entities move. So between two fixed steps of the same frame, move the entities.
    Scene().PhysicsEvent.Join(*this, [this](float step) {
        if (int left = Scene().Time().FixedStepsLeft)
            for (auto& [id, entity] : _entities)
                if (entity.Live()) entity->Follow(Scene().Time().Real - double(step) * left);
    });
    return *this;
}

Entity* EntityManager::FindEntity(uint32_t id) const {
    auto found = _entities.find(id);
    return found == _entities.end() ? nullptr : found->second.Live();
}

std::vector<Entity*> EntityManager::GetMasterEntities() const {
    return FindEntitiesByClientID(_gameContext->ClientId());
}

std::vector<Entity*> EntityManager::FindEntitiesByClientID(uint64_t clientID) const {
    std::vector<Entity*> found;
    for (auto& [id, entity] : _entities)
        if (entity.Live() && entity->OwnerId() == clientID) found.push_back(entity.Get());
    return found;
}

void EntityManager::SpawnEntity(const NetworkMessageEntitySpawn& message) {
    if (!FindEntity(message.EntityId)) OnEntityCreated(_factory->CreateEntity(message));
}

void EntityManager::FishSpawn(const NetworkMessageFishSpawn& message) {
    if (!FindEntity(message.EntityId)) OnEntityCreated(_factory->CreateFish(message));
}

void EntityManager::OnEntityCreated(Entity* entity) {
    if (!entity) return;
    RegisterEntity(*entity);
    _events.EntitySpawnedEvent.Raise(*entity);
}

void EntityManager::UpdateEntity(const NetworkMessageEntityUpdate& message) {
    if (Entity* entity = FindEntity(message.EntityId))
        entity->UpdateOwner(message.OwnerId);
    else
        RequestEntity(message.EntityId);
}

void EntityManager::RequestEntity(uint32_t id) {
    if (!FindEntity(id) && _requestedEntities.insert(id).second) _gameContext->ClientContext().SendEntityRequest(id);
}

void EntityManager::EntityDespawn(uint32_t id) {
    Entity* entity = FindEntity(id);
    if (!entity) return;
    _entities.erase(id);
    Send(EMDespawn(*entity));
    _events.EntityDespawnedEvent.Raise(*entity);
}

void EntityManager::SyncEntities(const NetworkMessageSyncEntities& message) {
    for (const EntityState& state : message.States)
        if (Entity* entity = FindEntity(state.EntityId)) {
            if (entity->IsSlave()) entity->ApplyState(state);
        } else {
            RequestEntity(state.EntityId);
        }
}

void EntityManager::Send(const EntityMessage& message) {
    if (message.To) message.To->OnEntityMessage(message);
    _events.EntityMessageEvent.Raise(message);
}

}
