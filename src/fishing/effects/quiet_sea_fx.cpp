#include "fishing/effects/quiet_sea_fx.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish/fish_entity.h"

namespace tidewake {

QuietSeaFX& QuietSeaFX::Setup(const GameContext& game) {
    _game = &game;
    return *this;
}

void QuietSeaFX::OnUpdate() {
    constexpr float SECONDS = 0.3f;
    const BoatEntity* boat = _game->GameplayManager().PlayerBoat();
    auto* hooked = boat ? boat->HookedFish() : nullptr;
    if (hooked) _fish = *hooked;
    // A fish with hit points left tears itself loose at once. If the line breaks later, the sea stays quiet while the
    // broken line whips back.
    bool isFight = (hooked && !hooked->HP()) || (_quiet > 0 && boat && boat->LineWhipsBack());
    float step = Scene().Time().Step / SECONDS;
    float before = std::exchange(_quiet, std::clamp(_quiet + (isFight ? step : -step), 0.f, 1.f));
    if (before <= 0 && _quiet <= 0) return;
    for (auto* fish : _game->EntityManager().GetEntitiesByType<FishEntity>())
        fish->StepBack(fish == _fish.Get() ? 0 : _quiet);
}

}
