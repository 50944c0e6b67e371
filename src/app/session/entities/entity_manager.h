// All entities of a session, by id. Also delivers the messages between them.
#pragma once

#include "app/session/entities/entity.h"
#include "protocol/entity_messages.h"
#include "protocol/fishing_messages.h"

#include <map>
#include <set>

namespace tidewake {

class EntityFactory;

struct EntityEvents {
    Event<const EntityMessage&> EntityMessageEvent; // every message, after its target has received it
    Event<Entity&> EntitySpawnedEvent;
    Event<Entity&> EntityDespawnedEvent; // raised while the entity can still be read
};

class EntityManager : public Component {
public:
    EntityManager& Setup(GameContext& gameContext);
    EntityEvents& Events() { return _events; }

    Entity* FindEntity(uint32_t id) const; // null if the id is unknown
    template<class Kind> Kind* Find(uint32_t id) const { return dynamic_cast<Kind*>(FindEntity(id)); }
    std::vector<Entity*> GetMasterEntities() const; // the entities that this client simulates
    std::vector<Entity*> FindEntitiesByClientID(uint64_t clientID) const;
    template<class Kind> std::vector<Kind*> GetEntitiesByType() const {
        std::vector<Kind*> found;
        for (auto& [id, entity] : _entities)
            if (auto* kind = dynamic_cast<Kind*>(entity.Live())) found.push_back(kind);
        return found;
    }

    void SpawnEntity(const NetworkMessageEntitySpawn& message);
    void FishSpawn(const NetworkMessageFishSpawn& message);
    void UpdateEntity(const NetworkMessageEntityUpdate& message);
    void EntityDespawn(uint32_t id);
    void SyncEntities(const NetworkMessageSyncEntities& message);
    void RequestEntity(uint32_t id); // asks once per entity
    void RegisterEntity(Entity& entity) { _entities[entity.Id()] = entity; }

    void Send(const EntityMessage& message); // delivers the message to its target, then to all listeners

private:
    void OnEntityCreated(Entity* entity);

    GameContext* _gameContext = nullptr;
    EntityEvents _events;
    EntityFactory* _factory = nullptr;
    std::set<uint32_t> _requestedEntities;
    std::map<uint32_t, Weak<Entity>> _entities;
};

}
