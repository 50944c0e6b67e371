#include "app/session/entities/decorator_manager.h"

#include "app/session/client_context.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "common/enum_util.h"
#include "common/text_format.h"
#include "economy/goods/player_bait_manager.h"
#include "engine/log.h"
#include "fishing/hook/hook_entity.h"

namespace tidewake {

Decorator& Decorator::Setup(GameContext& context, uint32_t id, Entity& parent) {
    _gameContext = &context;
    _id = id;
    _parent = parent;
    parent.AttachDecorator(*this);
    return *this;
}

DecoratorManager& DecoratorManager::Setup(GameContext& gameContext, EntityManager& entityManager) {
    _gameContext = &gameContext;
    _entityManager = &entityManager;
    entityManager.Events().EntitySpawnedEvent.Join(*this, &DecoratorManager::OnEntitySpawned);
    entityManager.Events().EntityDespawnedEvent.Join(*this, &DecoratorManager::OnEntityDespawned);
    return *this;
}

Decorator* DecoratorManager::FindDecorator(uint32_t id) const {
    auto found = _decorators.find(id);
    return found == _decorators.end() ? nullptr : found->second.Live();
}

void DecoratorManager::SpawnDecorator(const NetworkMessageDecoratorSpawn& message) {
    if (FindDecorator(message.DecoratorId)) return;
    if (!message.ParentId) return LogWarning("Ignoring decorator with no parent ID");
    if (Entity* parent = _entityManager->FindEntity(message.ParentId)) {
        if (Decorator* decorator = CreateDecorator(message, *parent)) {
            _decorators[decorator->Id()] = decorator;
            _events.DecoratorSpawnedEvent.Raise(*decorator);
        }
    } else {
        _entityManager->RequestEntity(message.ParentId);
        _pendingParent[message.ParentId].push_back(message);
    }
}

Decorator* DecoratorManager::CreateDecorator(const NetworkMessageDecoratorSpawn& message, Entity& parent) {
    if (message.Kind == DecoratorKind::Hook)
        return &HookDecorator::Create(*_gameContext, message.DecoratorId, parent,
                                      _gameContext->Player().BaitManager().GetConfigByHashedId(message.Type));
    LogError(FormatText("Unhandled decorator kind: {0}", {EnumUtil::Name(message.Kind)}));
    return nullptr;
}

void DecoratorManager::RequestDecorator(uint32_t decoratorId) {
    if (!FindDecorator(decoratorId) && _requestedDecorators.insert(decoratorId).second)
        _gameContext->ClientContext().SendDecoratorRequest(decoratorId);
}

void DecoratorManager::DecoratorDespawn(uint32_t decoratorId) {
    Decorator* decorator = FindDecorator(decoratorId);
    if (!decorator) return;
    _decorators.erase(decoratorId);
    _events.DecoratorDespawnedEvent.Raise(*decorator);
    decorator->Destroy();
}

void DecoratorManager::OnEntitySpawned(Entity& entity) {
    if (auto waiting = _pendingParent.extract(entity.Id()))
        for (auto& message : waiting.mapped()) SpawnDecorator(message);
}

void DecoratorManager::OnEntityDespawned(Entity& entity) {
    std::vector<uint32_t> ids;
    for (auto& [id, decorator] : _decorators)
        if (decorator.Live() && decorator->Parent() == &entity) ids.push_back(id);
    for (uint32_t id : ids) DecoratorDespawn(id);
    _pendingParent.erase(entity.Id());
}

}
