// Something that the server has attached to an entity, such as a hook left in a fish.
#pragma once

#include "app/session/entities/entity.h"

namespace tidewake {

class Decorator : public Component {
public:
    Decorator& Setup(GameContext& context, uint32_t id, Entity& parent); // also attaches it to the parent

    uint32_t Id() const { return _id; }
    Entity* Parent() const { return _parent.Get(); }
    uint32_t ParentId() const { return Parent() ? Parent()->Id() : 0; }
    Vec3 Position() const { return Object().Position(); }
    void Destroy() { Object().Destroy(); }

private:
    GameContext* _gameContext = nullptr;
    uint32_t _id = 0;
    Weak<Entity> _parent;
};

}
