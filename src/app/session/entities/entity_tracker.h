// A small marker that follows an entity and disappears with it.
#pragma once

#include "app/session/entities/entity.h"

namespace tidewake {

class EntityTracker : public Component {
public:
    EntityTracker& Setup(Entity& tracked, Vec3 offset, float scale, const std::string& spritePath);

protected:
    static constexpr int LATE_ORDER = 2;
    void OnLateUpdate() override;

private:
    Weak<Entity> _tracked;
    Vec3 _offset;
};

}
