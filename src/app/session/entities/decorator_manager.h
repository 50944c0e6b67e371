// All decorators of a session, by id. If the entity that a decorator belongs to doesn't exist yet, the decorator is
// created as soon as the entity is.
#pragma once

#include "app/session/entities/decorator.h"
#include "protocol/entity_messages.h"

#include <map>
#include <set>

namespace tidewake {

class EntityManager;

struct DecoratorEvents {
    Event<Decorator&> DecoratorSpawnedEvent, DecoratorDespawnedEvent;
};

class DecoratorManager : public Component {
public:
    DecoratorManager& Setup(GameContext& gameContext, EntityManager& entityManager);
    DecoratorEvents& Events() { return _events; }

    void SpawnDecorator(const NetworkMessageDecoratorSpawn& message);
    void DecoratorDespawn(uint32_t decoratorId);
    void RequestDecorator(uint32_t decoratorId); // asks once per decorator
    Decorator* FindDecorator(uint32_t id) const; // null if the id is unknown

private:
    Decorator* CreateDecorator(const NetworkMessageDecoratorSpawn& message, Entity& parent);
    void OnEntitySpawned(Entity& entity);
    void OnEntityDespawned(Entity& entity);

    GameContext* _gameContext = nullptr;
    EntityManager* _entityManager = nullptr;
    DecoratorEvents _events;
    std::set<uint32_t> _requestedDecorators;
    std::map<uint32_t, Weak<Decorator>> _decorators;
    std::map<uint32_t, std::vector<NetworkMessageDecoratorSpawn>> _pendingParent; // by the id of the missing entity
};

}
