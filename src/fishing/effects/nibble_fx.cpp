#include "fishing/effects/nibble_fx.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "engine/motion/curve.h"
#include "engine/random.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/effects/particle_player.h"
#include "fishing/effects/special_fx_bank.h"
#include "fishing/fish/fish_animator.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fisher/fisher_controller.h"
#include "fishing/hook/hook_entity.h"
#include "fishing/world/sea_order.h"
#include "fishing/world/water_renderer.h"
#include "fishing/world/world.h"

namespace tidewake {

namespace {

constexpr float FAR = 6;                                 // world units from a fish's mouth to the bait
constexpr float FIRST = 0.8f, LEAST = 0.6f, MOST = 1.4f; // seconds before the first fish, and between two fish

}

NibbleFX& NibbleFX::Setup(const GameContext& game, const SpecialFXBank& bank) {
    _game = &game;
    _bank = &bank;
    Object().SetLayer(GameLayer::Indicator); // photos leave out this layer
    _player = &NewChild<ParticlePlayer>(*this).Setup(2);
    return *this;
}

void NibbleFX::OnUpdate() {
    constexpr float STILL = 2;                 // world units a second; no fish can nudge a faster hook
    constexpr float RING = 1.5f, SMALL = 0.9f; // seconds between two rings, and their scale
    const BoatEntity* boat = _game->GameplayManager().PlayerBoat();
    HookEntity* hook = boat ? boat->Hook() : nullptr;
    if (hook && (!hook->IsCasted() || !hook->IsInWater() || !hook->IsAvailable())) hook = nullptr;
    double now = Scene().Time().Game;
    if (_fish.Live()) {
        MoveFish(hook);
    } else if (!hook || hook->Velocity().Length() > STILL) {
        _nextAt = _nextRingAt = now + FIRST;
    } else if (now > _nextAt) {
        FindFish(*hook);
    }
    if (!hook || now < _nextRingAt) return;
    _nextRingAt = now + RING;
    ShowRing(*hook, SMALL);
}

// Picks the nearest fish that swims towards the bait.
void NibbleFX::FindFish(HookEntity& hook) {
    constexpr float AHEAD = 0.5f; // least cosine of the angle between its heading and the way to the bait
    Vec2 bait = hook.Target().WorldPosition().XY();
    float nearest = FAR;
    for (FishEntity* fish : _game->EntityManager().GetEntitiesByType<FishEntity>()) {
        if (!fish->IsSlave() || fish->OwnerId() || !fish->IsVisible()) continue;
        Vec2 mouth = fish->MouthPivot().WorldPosition().XY(), way = bait - mouth;
        Vec2 heading = (mouth - fish->Object().WorldPosition().XY()).Normalized();
        if (way.Length() >= nearest || heading.Dot(way) < AHEAD * way.Length()) continue;
        nearest = way.Length();
        _fish = *fish;
    }
    _distance = nearest;
    _time = 0;
    _way = {};
}

// The fish darts to the bait, touches it twice, and drifts back. The hook is null if it no longer waits for a bite.
// Then the fish only drifts back.
void NibbleFX::MoveFish(HookEntity* hook) {
    constexpr float DARTS = 4.5f, DRIFTS = 1.6f; // world units a second
    constexpr float AGAIN = 0.4f;                // seconds between the two touches
    FishEntity& fish = *_fish;
    bool hasBitten = fish.BitHook();
    if (hook && !hasBitten) {
        Vec2 way = (hook->Target().WorldPosition() - fish.Object().ToWorld(fish.Animator().Mouth())).XY();
        if (way.Length() < FAR + 1) _way = way; // otherwise, the player is reeling in, and the fish doesn't follow
    }
    float first = 0.2f + _distance / DARTS, second = first + AGAIN, end = second + 0.5f + _distance / DRIFTS;
    float before = std::exchange(_time, _time + Scene().Time().Step);
    for (float touch : {first, second})
        if (hook && !hasBitten && before < touch && touch <= _time) {
            hook->Nudge();
            ShowRing(*hook, 1);
        }
    bool isOver = hasBitten || _time >= end;
    fish.Animator().SetForceMaxAnimationSpeed(!isOver && _time < second);
    constexpr float BACK = 0.4f; // world units between the two touches
    float back = 1 - BACK / std::max(BACK, _distance);
    Curve share{{0, 0}, {first, 1}, {(first + second) / 2, back}, {second, 1}, {end, 0}};
    if (!hasBitten) fish.DrawAside(_way * share.At(_time));
    if (!isOver) return;
    _fish = nullptr;
    _nextAt = Scene().Time().Game + Random::Global().Float(LEAST, MOST);
}

// Shows a ring on the water where the line enters it.
void NibbleFX::ShowRing(const HookEntity& hook, float size) {
    const SceneObject* tip = hook.Boat() && hook.Boat()->Fisher() ? hook.Boat()->Fisher()->BentTip() : nullptr;
    if (!tip) return;
    Vec2 from = Object().ToLocal(tip->WorldPosition()).XY(), to = hook.Position().XY();
    float x = Lerp(from.X, to.X, from.Y > to.Y ? std::clamp(from.Y / (from.Y - to.Y), 0.f, 1.f) : 0);
    ParticlePrefab* ring =
        _player->PlayParticleFX(_bank->NibbleRingFX, {x, _game->World().Water().GetHeight(x), SeaOrder::FightLight});
    if (ring) ring->Object().SetScale(size);
}

}
