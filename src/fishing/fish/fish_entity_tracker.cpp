#include "fishing/fish/fish_entity_tracker.h"

#include "app/session/game_camera_controller.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "fishing/fish/fish_entity.h"

namespace tidewake {

FishEntityTracker& FishEntityTracker::Setup(FishEntity& tracked, Vec3 offset, float scale,
                                            const std::string& spritePath) {
    _tracked = tracked;
    _offset = offset;
    Vec3 own = Object().Scale();
    Object().SetScale(own * scale);
    Object().SetLayer(GameLayer::FishTracker);
    _sprite = &Object().Add<SpriteRenderer>().Setup(Resources::GetPicture(spritePath));
    return *this;
}

void FishEntityTracker::OnLateUpdate() {
    FishEntity* fish = _tracked.Live();
    if (!fish) return Object().Destroy();
    Object().SetWorldPosition(fish->Object().WorldPosition() + _offset);
    _sprite->SetEnabled(fish->IsVisible());
}

}
