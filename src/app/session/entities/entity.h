// A thing of the room that every client in it sees. One client, or the server, simulates it and sends its states; the
// others show it from those.
#pragma once

#include "app/session/entities/state_interpolator.h"
#include "engine/event.h"
#include "engine/scene.h"

namespace tidewake {

class Decorator;
class Entity;
class GameContext;

// What happens between entities, inside this client; see entity_messages.h. With a target it is delivered there first;
// then everybody who listens to the entities hears it. It is read during delivery and not kept.
class EntityMessage {
public:
    EntityMessage(Entity* from, Entity* to) : From(from), To(to) {}
    virtual ~EntityMessage() = default;
    template<class Message> const Message* As() const { return dynamic_cast<const Message*>(this); }

    Entity *From, *To; // either may be none
};

class Entity : public Component {
public:
    Entity& Setup(GameContext& context, uint32_t id, uint64_t ownerId);

    uint32_t Id() const { return _id; }
    uint64_t OwnerId() const { return _ownerId; } // 0: the server
    void UpdateOwner(uint64_t ownerId);
    bool IsMaster() const; // this client simulates it
    bool IsSlave() const { return !IsMaster(); }
    Vec3 Position() const { return Object().Position(); }
    GameContext& Game() const { return *_gameContext; }

    bool Synced() const; // its owner has been heard lately; one of a client always counts as heard
    void Sync() { _timeLastSync = Scene().Time().Game; }
    EntityState GetState(uint16_t sequence) const;
    void ApplyState(const EntityState& state);

    void Send(const EntityMessage& message);
    void Destroy() { Object().Destroy(); }
    void Hide();
    void Show();

    virtual void OnEntityMessage(const EntityMessage& message); // that is addressed to it
    virtual void AttachDecorator(Decorator& decorator);

protected:
    virtual StateInterpolator CreateInterpolator() { return StateInterpolator(); }
    void OnCreate() override { _interpolator = CreateInterpolator(); }
    void OnUpdate() override;

    GameContext* _gameContext = nullptr;

private:
    uint32_t _id = 0;
    uint64_t _ownerId = 0;
    double _timeLastSync = 0; // game time
    StateInterpolator _interpolator;
};

}
