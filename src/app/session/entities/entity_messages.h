// Messages between boats, hooks and fish, from the cast to the catch. Everything that only reacts to fishing (effects,
// sounds, HUD, rewards, tutorials) listens to these messages. In comments, the arrow points to the receiver.
#pragma once

#include "app/session/entities/entity.h"
#include "gamedata/line_tension.h"
#include "model/caught_fish.h"

namespace tidewake {

class BoatEntity;
class FishEntity;
class HookEntity;

// The player's input, sent to their own boat. EMInputReeling is sent in every frame, EMInputBoatMove in every frame in
// which the player steers.
struct EMInputBoatMove : EntityMessage {
    EMInputBoatMove(BoatEntity& boat, float moveDirection);
    BoatEntity* Boat;
    float MoveDirection;
};
struct EMInputCast : EntityMessage {
    EMInputCast(BoatEntity& boat, Vec2 direction, float normalizedSpeed);
    BoatEntity* Boat;
    Vec2 Direction;
    float NormalizedSpeed;
};
struct EMInputDash : EntityMessage {
    EMInputDash(BoatEntity& boat, Vec2 direction, float normalizedPower);
    BoatEntity* Boat;
    Vec2 Direction;
    float NormalizedPower;
};
struct EMInputReeling : EntityMessage {
    EMInputReeling(BoatEntity& boat, bool isReeling);
    BoatEntity* Boat;
    bool IsReeling;
};

// Between boat and hook
struct EMHookReady : EntityMessage { // hook -> boat: the new hook is now attached to this boat
    EMHookReady(HookEntity& hook, BoatEntity& boat);
    HookEntity* Hook;
    BoatEntity* Boat;
};
// boat -> itself. While the drag is engaged, an empty hook can't pull line off the reel. Reeling engages the drag, and
// a cast releases it.
struct EMDragEngaged : EntityMessage {
    EMDragEngaged(BoatEntity& boat, bool isEngaged);
    BoatEntity* Boat;
    bool IsEngaged;
};
struct EMBoatReeling : EntityMessage { // boat -> itself: reeling begins or ends
    EMBoatReeling(BoatEntity& boat, bool isReeling);
    BoatEntity* Boat;
    bool IsReeling;
};
struct EMHookCasted : EntityMessage { // boat -> hook; also sent for the casts of other players
    EMHookCasted(BoatEntity& boat, HookEntity& hook);
    BoatEntity* Boat;
    HookEntity* Hook;
};
struct EMHookTease : EntityMessage { // boat -> hook: reeling begins with an empty hook in the water
    EMHookTease(BoatEntity& boat, HookEntity& hook);
    BoatEntity* Boat;
    HookEntity* Hook;
};
struct EMHookDashed : EntityMessage { // boat -> hook
    EMHookDashed(BoatEntity& boat, HookEntity& hook, Vec2 direction, float power);
    BoatEntity* Boat;
    HookEntity* Hook;
    Vec2 Direction;
    float Power;
};
struct EMHookCollected : EntityMessage { // hook -> boat: the hook is reeled in, with or without a fish
    EMHookCollected(HookEntity& hook, BoatEntity& boat);
    BoatEntity* Boat;
    HookEntity* Hook;
};
struct EMWaterSplash : EntityMessage { // from an entity that enters or leaves the water; no target
    EMWaterSplash(Entity& entity, Vec3 position, Vec3 velocity)
        : EntityMessage(&entity, nullptr)
        , Position(position)
        , Velocity(velocity) {}
    Vec3 Position, Velocity;
};

// Messages about the fight with a fish, from the bite to the catch or the escape
struct EMFishHooked : EntityMessage { // hook -> fish: the fish has bitten
    EMFishHooked(HookEntity& hook, FishEntity& fish, int damage, float scaleBonus, bool criticalHit,
                 float stunDuration);
    HookEntity* Hook;
    FishEntity* Fish;
    int Damage;
    float ScaleBonus;
    bool CriticalHit;
    float StunDuration; // seconds
};
struct EMFishAttack : EntityMessage { // fish -> hook
    EMFishAttack(FishEntity& fish, HookEntity* hook);
    FishEntity* Fish;
    HookEntity* Hook;
};
struct EMFishFight : EntityMessage { // from the fish; no target
    EMFishFight(FishEntity& fish, bool isFighting);
    FishEntity* Fish;
    bool IsFighting;
};
struct EMFishFightTutorial : EntityMessage { // to the fish, which rests while a tutorial explains the fight
    EMFishFightTutorial(FishEntity& fish, bool isTutorialActive);
    bool IsTutorialActive;
};
struct EMLineStrain : EntityMessage { // hook -> boat
    EMLineStrain(HookEntity& hook, BoatEntity& boat, bool isLineStrain);
    HookEntity* Hook;
    BoatEntity* Boat;
    bool IsLineStrain;
};
struct EMLineBreak : EntityMessage { // hook -> boat
    EMLineBreak(HookEntity& hook, BoatEntity& boat, FishEntity* fish, LineBreakReason reason);
    HookEntity* Hook;
    BoatEntity* Boat;
    FishEntity* Fish; // null if no fish was on the hook
    LineBreakReason Reason;
};
struct EMFishFree : EntityMessage { // hook -> fish: the fish escapes
    EMFishFree(HookEntity& hook, FishEntity& fish);
    HookEntity* Hook;
    FishEntity* Fish;
};
// From the fish, without a target: this client doesn't simulate the fish, or has just stopped doing so.
struct EMFishPuppeted : EntityMessage {
    explicit EMFishPuppeted(FishEntity& fish);
    FishEntity* Fish;
};
// zapper -> fish: a power-up kills the fish. The zapper is the boat of the player who used the power-up, or null.
struct EMFishZapped : EntityMessage {
    EMFishZapped(Entity* zapper, FishEntity& fish);
    Entity* Zapper;
    FishEntity* Fish;
};

// boat -> fish: the server has confirmed the catch. To show the catch later, copy Catch: the fish will be gone by then.
struct EMFishCollected : EntityMessage {
    EMFishCollected(BoatEntity& boat, FishEntity& fish, FishCatch caught);
    BoatEntity* Boat;
    FishEntity* Fish;
    FishCatch Catch;
};

struct EMDespawn : EntityMessage {
    explicit EMDespawn(Entity& entity) : EntityMessage(nullptr, &entity) {}
};

}
