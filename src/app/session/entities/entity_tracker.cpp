#include "app/session/entities/entity_tracker.h"

#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"

namespace tidewake {

EntityTracker& EntityTracker::Setup(Entity& tracked, Vec3 offset, float scale, const std::string& spritePath) {
    _tracked = tracked;
    _offset = offset;
    Vec3 own = Object().Scale();
    Object().SetScale(own * scale);
    Object().Add<SpriteRenderer>().Setup(Resources::GetPicture(spritePath));
    return *this;
}

void EntityTracker::OnLateUpdate() {
    if (Entity* tracked = _tracked.Live())
        Object().SetWorldPosition(tracked->Object().WorldPosition() + _offset);
    else
        Object().Destroy();
}

}
