#include "fishing/effects/line_rings_fx.h"

#include "app/session/game_camera_controller.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "engine/motion/particle_system.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/effects/particle_player.h"
#include "fishing/effects/special_fx_bank.h"
#include "fishing/fisher/fisher_controller.h"
#include "fishing/hook/hook_entity.h"
#include "fishing/world/sea_order.h"
#include "fishing/world/water_renderer.h"
#include "fishing/world/world.h"

namespace tidewake {

LineRingsFX& LineRingsFX::Setup(const GameContext& game, const SpecialFXBank& bank) {
    _game = &game;
    Object().SetLayer(GameLayer::Indicator); // photos leave out this layer
    _rings = &ParticlePrefab::Create(bank.LineRippleFX, Object());
    _rings->Object().SetActive(true);
    return *this;
}

void LineRingsFX::OnUpdate() {
    constexpr float STILL = 2; // world units a second; there are no rings while the hook is faster
    const BoatEntity* boat = _game->GameplayManager().PlayerBoat();
    const HookEntity* hook = boat ? boat->Hook() : nullptr;
    bool waits =
        hook && hook->IsCasted() && hook->IsInWater() && hook->IsAvailable() && hook->Velocity().Length() < STILL;
    if (waits) { // Play emits the first ring at once, so the rings must be in place before it
        Vec2 tip = Object().ToLocal(boat->Fisher()->BentTip()->WorldPosition()).XY(), end = hook->Position().XY();
        float x = Lerp(tip.X, end.X, tip.Y > end.Y ? std::clamp(tip.Y / (tip.Y - end.Y), 0.f, 1.f) : 0);
        _rings->Object().SetPosition({x, _game->World().Water().GetHeight(x), SeaOrder::FightFX});
    }
    if (std::exchange(_isPlaying, waits) != waits) waits ? _rings->Particle().Play() : _rings->Particle().Stop();
}

}
