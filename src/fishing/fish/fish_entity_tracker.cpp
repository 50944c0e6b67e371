#include "fishing/fish/fish_entity_tracker.h"

#include "app/session/game_camera_controller.h"
#include "engine/render/sprite_renderer.h"
#include "fishing/fish/fish_entity.h"

namespace tidewake {

FishEntityTracker& FishEntityTracker::Setup(FishEntity& tracked, Vec3 offset, float scale,
                                            const std::string& spritePath) {
    EntityTracker::Setup(tracked, offset, scale, spritePath);
    _fish = tracked;
    Object().SetLayer(GameLayer::FishTracker);
    return *this;
}

void FishEntityTracker::OnLateUpdate() {
    EntityTracker::OnLateUpdate();
    if (FishEntity* fish = _fish.Live()) Object().Get<SpriteRenderer>()->SetEnabled(fish->IsVisible());
}

}
