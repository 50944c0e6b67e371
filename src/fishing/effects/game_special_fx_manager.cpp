#include "fishing/effects/game_special_fx_manager.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/session/game_context.h"
#include "engine/motion/particle_system.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/effects/bubble_fx.h"
#include "fishing/effects/special_fx_bank.h"
#include "fishing/fish/fish_animator.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fish/fish_trait.h"
#include "fishing/fisher/fisher_controller.h"
#include "fishing/hook/hook_entity.h"
#include "fishing/world/sea_order.h"
#include "fishing/world/world.h"
#include "gamedata/fish_database.h"

namespace tidewake {

static int RootOf(int count) { return int(RoundToWhole(std::sqrt(double(std::max(0, count))))); }

GameSpecialFXManager& GameSpecialFXManager::Setup(const SpecialFXBank& bank, GameCameraController& cameraController,
                                                  EntityEvents& entityEvents) {
    _bank = &bank;
    _cameraController = &cameraController;
    Object().SetLayer(GameLayer::Indicator); // photos leave out this layer, so that no splash hides the catch
    _particlePlayer = &NewChild<ParticlePlayer>(*this).Setup();
    _bubbleManager = &NewChild<BubbleFXManager>(*this).Setup();
    entityEvents.EntityMessageEvent.Join(*this, &GameSpecialFXManager::OnEntityMessage);
    return *this;
}

void GameSpecialFXManager::OnEntityMessage(const EntityMessage& message) {
    if (auto* splash = message.As<EMWaterSplash>()) {
        PlayParticleFX(_bank->WaterSplashFX, splash->Position);
        if (splash->Velocity.XY().Length() > 1) Start(PostSplashBubblesCR(*message.From, 20));
    } else if (auto* broken = message.As<EMLineBreak>()) {
        Vec3 hook = broken->Hook->Position();
        constexpr float OWN = 1.8f; // scale for this player's line. Set each time, because effects are reused.
        ParticlePrefab* snap = PlayParticleFX(_bank->LineSnapFX, {hook.X, hook.Y, SeaOrder::Fish});
        if (snap) snap->Object().SetScale(broken->Boat->IsMaster() ? OWN : 1);
        if (broken->Fish) Start(PostSplashBubblesCR(*broken->Fish, 30)); // a trail behind the fish as it flees
    } else if (auto* dash = message.As<EMHookDashed>()) {
        if (dash->Hook->Position().Y <= 0) Start(PostSplashBubblesCR(*dash->Hook, 10));
    } else if (auto* attack = message.As<EMFishAttack>()) {
        if (attack->Hook && attack->Hook->Position().Y <= 0) Start(PostSplashBubblesCR(*attack->Fish, 10));
    } else if (auto* hooked = message.As<EMFishHooked>()) {
        if (hooked->StunDuration <= 0) return;
        Weak<ParticlePrefab> stun = _particlePlayer->AttachParticleFX(_bank->FishStunFX, hooked->Fish->MouthPivot());
        stun->FitTo(*hooked->Fish);
        After(Seconds(hooked->StunDuration), [stun] {
            if (stun.Live()) stun->Recycle();
        });
    } else if (auto* tease = message.As<EMHookTease>()) {
        BubbleFX::Create(*_bubbleManager, tease->Hook->Position(), Random::Global().Int(2, 5));
        PlayParticleFX(_bank->HookTeaseFX, tease->Hook->Position());
    } else if (auto* fight = message.As<EMFishFight>()) {
        fight->IsFighting ? PlayFishFightFX(*fight->Fish) : StopFishFightFX(*fight->Fish);
    } else if (auto* zapped = message.As<EMFishZapped>()) {
        if (ParticlePrefab* shock = PlayParticleFX(_bank->ElectrocutionFX, zapped->Fish->Position()))
            shock->FitTo(*zapped->Fish);
    } else if (auto* caught = message.As<EMFishCollected>()) {
        PlayFishCatchedCoinShowerFX(*caught->Boat, caught->Catch.FishValue * caught->Catch.Multiplier);
    }
}

ParticlePrefab* GameSpecialFXManager::PlayParticleFX(const FXTemplate& effect, Vec3 position) {
    return _cameraController->IsInCameraLimits(position) ? _particlePlayer->PlayParticleFX(effect, position) : nullptr;
}

// Releases many bubbles per frame at first, then fewer and fewer.
Task GameSpecialFXManager::PostSplashBubblesCR(Weak<Entity> entity, int count) {
    while (entity.Live() && count > 0) {
        int most = RootOf(count), n = Random::Global().Int(most - 3, most + 3);
        if (n > 0) {
            BubbleFX::Create(*_bubbleManager, entity->Position(), n);
            --count;
        }
        co_await NextFrame();
    }
}

void GameSpecialFXManager::PlayFishFightFX(FishEntity& fish) {
    constexpr float LOW = 3.5f; // world units: a fish that is higher above the floor stirs up no sand
    StopFishFightFX(fish);
    bool isLow = fish.DrawnMiddle().Y < fish.Game().World().GetGroundY(fish.Position().X) + LOW;
    auto trait = FishTrait::Of(fish.Config()).Effect;
    if (trait && (trait != &SpecialFXBank::SandFX || isLow)) PlayBehind(fish, _bank->*trait);
    if (fish.Config().SpecialFish()) PlayBehind(fish, _bank->ElementFX[size_t(fish.Config().Element) - 1]);
    ParticlePrefab* effect = PlayParticleFX(_bank->FishFightFX, fish.Position());
    if (!effect) return;
    effect->Object().SetParent(fish.Object());
    effect->Object().SetPosition({fish.Object().ToLocal(fish.DrawnMiddle()).XY(), fish.GetRelativeZOffset() + 30});
    effect->FitTo(fish);
    Fight& fight = _fights[fish.Id()];
    fight.Effect = effect;
    Start(fight.Bubbles, FishFightBubbleCR(fish));
}

// Plays an effect behind this player's hooked fish.
void GameSpecialFXManager::PlayBehind(FishEntity& fish, const FXTemplate& effect) {
    constexpr float DEEP = 1.8f; // if the fish is higher than this, the effect would rise out of the water
    Vec3 at = fish.Object().WorldPosition();
    Vec2 middle = fish.DrawnMiddle();
    if (middle.Y > -DEEP) return;
    ParticlePrefab& played = _particlePlayer->AttachParticleFX(effect, fish.Object());
    played.Attach(fish.Object(), {middle.X - at.X, middle.Y - at.Y, SeaOrder::FightFX - at.Z});
    played.FitTo(fish);
    played.Particle().Clear(); // the first particles had another place and size
    played.Play();
}

Task GameSpecialFXManager::FishFightBubbleCR(Weak<FishEntity> fish) {
    for (; fish.Live(); co_await NextFrame())
        BubbleFX::Create(*_bubbleManager, fish->Position(), Random::Global().Int(1, 3));
}

void GameSpecialFXManager::StopFishFightFX(FishEntity& fish) {
    auto fight = _fights.extract(fish.Id());
    if (!fight) return;
    if (fight.mapped().Effect.Live()) fight.mapped().Effect->Recycle();
    fight.mapped().Bubbles.Stop();
}

// The coins come from the rod's tip, where the fish has just arrived.
void GameSpecialFXManager::PlayFishCatchedCoinShowerFX(BoatEntity& boat, int count) {
    Vec3 at = boat.Position();
    if (SceneObject* tip = boat.Fisher() ? boat.Fisher()->RodTip() : nullptr) {
        Vec3 from = boat.Object().WorldPosition(), to = tip->WorldPosition();
        at = {at.X + to.X - from.X, at.Y + to.Y - from.Y, at.Z + to.Z - from.Z};
    }
    if (ParticlePrefab* shower = PlayParticleFX(_bank->LootCoinFountainGameFX, {at.X, at.Y, at.Z - 10}))
        shower->Particle().Emit(RootOf(count));
}

}
