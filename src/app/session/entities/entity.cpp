#include "app/session/entities/entity.h"

#include "app/session/entities/decorator.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/entities/entity_messages.h"
#include "app/session/game_context.h"
#include "common/text_format.h"
#include "engine/log.h"
#include "engine/render/renderer.h"

#include <cxxabi.h>

namespace tidewake {

namespace {

std::string NameOf(const EntityMessage& message) {
    std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(typeid(message).name(), nullptr, nullptr, nullptr), &std::free);
    std::string_view text = name ? name.get() : typeid(message).name();
    return std::string(text.substr(text.rfind(':') + 1));
}

std::string NameOf(const Entity* entity) {
    return entity ? std::string(entity->TypeName()) + " " + std::to_string(entity->Id()) : "none";
}

}

Entity& Entity::Setup(GameContext& context, uint32_t id, uint64_t ownerId) {
    _gameContext = &context;
    _id = id;
    _ownerId = ownerId;
    return *this;
}

void Entity::UpdateOwner(uint64_t ownerId) {
    if (ownerId == _ownerId) return;
    if (IsMaster()) {
        _interpolator.StartFrom(GetState(0), Scene().Time().Real);
        Sync(); // if the server takes over, it has half a second to send its first state, see Synced()
    } else {
        _interpolator.ChangeSender();
    }
    _ownerId = ownerId;
}

bool Entity::IsMaster() const { return _ownerId == _gameContext->ClientId(); }

bool Entity::Synced() const { return _ownerId || Scene().Time().Game - _timeLastSync < 0.5; }

EntityState Entity::GetState(uint16_t sequence) const {
    return {_id, sequence, Position().XY(), Object().WorldRotation()};
}

void Entity::ApplyState(const EntityState& state) {
    double now = Scene().Time().Real;
    Sync();
    _interpolator.Receive(state, now);
    _interpolator.GlideFrom(Object(), now);
}

void Entity::Follow(double realTime) {
    if (IsSlave()) _interpolator.Apply(Object(), realTime);
}

void Entity::Send(const EntityMessage& message) {
    if (message.From != this)
        LogWarning(FormatText("{0} is sending a message that doesn't come from itself. Sending {1} from {2} to {3}",
                              {TypeName(), NameOf(message), NameOf(message.From), NameOf(message.To)}));
    _gameContext->EntityManager().Send(message);
}

void Entity::OnEntityMessage(const EntityMessage& message) {
    if (message.As<EMDespawn>()) Destroy();
}

void Entity::AttachDecorator(Decorator& decorator) {
    SceneObject& object = decorator.Object();
    object.SetParent(Object());
    object.SetPosition({0, 0, -0.1f});
    object.SetRotation(0);
}

void Entity::Hide() {
    Object().ForEachBelow<Renderer>([](Renderer& renderer) { renderer.SetEnabled(false); });
}

void Entity::Show() {
    Object().ForEachBelow<Renderer>([](Renderer& renderer) { renderer.SetEnabled(true); });
}

}
