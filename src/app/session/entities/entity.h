// An object that all players in the room see, such as a boat or a fish. One client, or the server, simulates it and
// sends its states. The other clients move it according to these states.
#pragma once

#include "app/session/entities/state_interpolator.h"
#include "engine/event.h"
#include "engine/scene.h"

namespace tidewake {

class Decorator;
class Entity;
class GameContext;

// A message between entities, inside this client. All kinds are in entity_messages.h. It is delivered to its target
// first, if it has one, and then to all listeners of EntityMessageEvent. Don't keep it: it is valid only during
// delivery.
class EntityMessage {
public:
    EntityMessage(Entity* from, Entity* to) : From(from), To(to) {}
    virtual ~EntityMessage() = default;
    template<class Message> const Message* As() const { return dynamic_cast<const Message*>(this); }

    Entity *From, *To; // either may be null
};

class Entity : public Component {
public:
    Entity& Setup(GameContext& context, uint32_t id, uint64_t ownerId);

    uint32_t Id() const { return _id; }
    uint64_t OwnerId() const { return _ownerId; } // 0: the server
    void UpdateOwner(uint64_t ownerId);
    bool IsMaster() const; // true if this client simulates the entity
    bool IsSlave() const { return !IsMaster(); }
    Vec3 Position() const { return Object().Position(); }
    GameContext& Game() const { return *_gameContext; }

    bool Synced() const; // false if the server simulates the entity and hasn't sent its state for half a second
    void Sync() { _timeLastSync = Scene().Time().Game; }
    EntityState GetState(uint16_t sequence) const;
    void ApplyState(const EntityState& state);
    void Follow(double realTime); // moves a slave to where the states received so far put it at this time

    void Send(const EntityMessage& message);
    void Destroy() { Object().Destroy(); }
    void Hide();
    void Show();

    virtual void OnEntityMessage(const EntityMessage& message); // called for messages to this entity
    virtual void AttachDecorator(Decorator& decorator);

protected:
    virtual StateInterpolator CreateInterpolator() { return StateInterpolator(); }
    void OnCreate() override { _interpolator = CreateInterpolator(); }
    void OnUpdate() override { Follow(Scene().Time().Real); }

    GameContext* _gameContext = nullptr;

private:
    uint32_t _id = 0;
    uint64_t _ownerId = 0;
    double _timeLastSync = 0; // in seconds of game time
    StateInterpolator _interpolator;
};

}
