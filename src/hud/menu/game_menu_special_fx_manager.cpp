#include "hud/menu/game_menu_special_fx_manager.h"

#include "engine/log.h"
#include "engine/motion/particle_system.h"
#include "engine/random.h"
#include "fishing/effects/particle_player.h"
#include "fishing/effects/special_fx_bank.h"
#include "hud/menu/game_menu_events.h"
#include "ui/orvel_settings.h"

namespace tidewake {

static Vec3 Nearer(Vec3 position, float by) { return {position.X, position.Y, position.Z - by}; }

GameMenuSpecialFXManager& GameMenuSpecialFXManager::Setup(const SpecialFXBank& bank, GameMenuEvents& events) {
    Object().SetLayer(int(OrvelSettings::UILayer::GUI));
    Object().SetWorldPosition({}); // at the origin, because the events pass world positions
    _bank = &bank;
    _particlePlayer = &NewChild<ParticlePlayer>(*this).Setup();
    events.NewChestInSlotsEvent.Join(*this,
                                     [this](Vec3 at) { PlayParticleFX(_bank->ChestToSlotFX, Nearer(at, -0.2f)); });
    // Not an impact, because its rays would cross those behind the gear.
    events.GearEffectRevealedEvent.Join(*this, [this](int strength, Vec3 at) { PlayStarPopFX(strength, at); });
    events.StampingEndedEvent.Join(*this, &GameMenuSpecialFXManager::PlayImpactFX);
    events.RewardRevealedEvent.Join(
        *this, [this](Vec3 at) { PlayImpactFX(std::min(1, int(_bank->ImpactFX.size()) - 1), at); });
    events.GearUpgradedEvent.Join(*this,
                                  [this](GoodsType, Vec3 at) { PlayParticleFX(_bank->GearUpgradeFX, Nearer(at, 1)); });
    events.LootCollectedEvent.Join(*this, [this](LootID loot, Vec3 at) {
        if (loot != LootID::Coin) return;
        if (ParticlePrefab* played = _particlePlayer->PlayParticleFX(_bank->LootCoinFountainGUIFX, Nearer(at, 10)))
            played->Particle().Emit(5);
    });
    events.BountyWinnerAnnouncedEvent.Join(*this, [this](Vec3 at) { Start(SpawnFireworkCR(at)); });
    events.ActivityResultCompletedEvent.Join(*this, [this](Vec3 at) { Start(SpawnFireworkCR(at)); });
    events.RarityStarPopEvent.Join(*this, [this](int star, Vec3 at) { PlayStarPopFX(star, at); });
    return *this;
}

void GameMenuSpecialFXManager::PlayStarPopFX(int star, Vec3 position) {
    PlayParticleFX(_bank->StarPopFX[size_t(std::clamp(star, 0, int(_bank->StarPopFX.size()) - 1))], position);
}

void GameMenuSpecialFXManager::PlayParticleFX(const FXTemplate& effect, Vec3 position) {
    _particlePlayer->PlayParticleFX(effect, position);
}

void GameMenuSpecialFXManager::PlayImpactFX(int intensityLevel, Vec3 position) {
    int strongest = int(_bank->ImpactFX.size()) - 1;
    if (intensityLevel > strongest)
        LogWarning("Can't handle Particle FX for an impact intensityLevel of " + std::to_string(intensityLevel));
    const FXTemplate& impact = _bank->ImpactFX[size_t(std::clamp(intensityLevel, 0, strongest))];
    if (ParticlePrefab* played = _particlePlayer->PlayParticleFX(impact, position)) _impacts.emplace_back(*played);
}

void GameMenuSpecialFXManager::EndImpacts() {
    for (auto& impact : std::exchange(_impacts, {}))
        if (impact.Live()) impact->Recycle();
}

Task GameMenuSpecialFXManager::SpawnFireworkCR(Vec3 position) {
    constexpr float FRONT = -20;
    for (int burst = 0; burst < 2; ++burst) {
        Random& random = Random::Global();
        PlayParticleFX(_bank->FireworkFX, {position.X + random.Float(-2, 2), position.Y + random.Float(-2, 2), FRONT});
        if (!burst) co_await Seconds(0.3f);
    }
}

}
