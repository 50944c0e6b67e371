// The road of a catch, told between entities. Everything that only reacts to fishing (effects, sounds, HUD, rewards,
// tutorials) listens to these.
#pragma once

#include "app/session/entities/entity.h"
#include "gamedata/line_tension.h"
#include "model/caught_fish.h"

namespace tidewake {

class BoatEntity;
class FishEntity;
class HookEntity;

// From the player's fingers to the own boat. Movement and reeling are told every frame.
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

// Boat and hook
struct EMHookReady : EntityMessage { // hook -> boat: it has found its boat and hangs at the rod
    EMHookReady(HookEntity& hook, BoatEntity& boat);
    HookEntity* Hook;
    BoatEntity* Boat;
};
struct EMDragEngaged : EntityMessage { // boat -> itself
    EMDragEngaged(BoatEntity& boat, bool isEngaged);
    BoatEntity* Boat;
    bool IsEngaged;
};
struct EMBoatReeling : EntityMessage { // boat -> itself
    EMBoatReeling(BoatEntity& boat, bool isReeling);
    BoatEntity* Boat;
    bool IsReeling;
};
struct EMHookCasted : EntityMessage { // boat -> hook; for other players' boats too
    EMHookCasted(BoatEntity& boat, HookEntity& hook);
    BoatEntity* Boat;
    HookEntity* Hook;
};
struct EMHookTease : EntityMessage { // boat -> hook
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
struct EMHookCollected : EntityMessage { // hook -> boat: it is reeled in, with or without a fish
    EMHookCollected(HookEntity& hook, BoatEntity& boat);
    BoatEntity* Boat;
    HookEntity* Hook;
};
struct EMWaterSplash : EntityMessage { // to nobody
    EMWaterSplash(Entity& entity, Vec3 position, Vec3 velocity)
        : EntityMessage(&entity, nullptr)
        , Position(position)
        , Velocity(velocity) {}
    Vec3 Position, Velocity;
};

// The fight
struct EMFishHooked : EntityMessage { // hook -> fish: the bite, with its damage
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
struct EMFishFight : EntityMessage { // fish, to nobody
    EMFishFight(FishEntity& fish, bool isFighting);
    FishEntity* Fish;
    bool IsFighting;
};
struct EMFishFightTutorial : EntityMessage { // to the fish: it rests while the player is told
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
    FishEntity* Fish; // none when nothing was on the line
    LineBreakReason Reason;
};
struct EMFishFree : EntityMessage { // hook -> fish
    EMFishFree(HookEntity& hook, FishEntity& fish);
    HookEntity* Hook;
    FishEntity* Fish;
};
struct EMFishPuppeted : EntityMessage { // fish, to nobody
    explicit EMFishPuppeted(FishEntity& fish);
    FishEntity* Fish;
};
struct EMFishZapped : EntityMessage { // zapper -> fish
    EMFishZapped(Entity* zapper, FishEntity& fish);
    Entity* Zapper;
    FishEntity* Fish;
};

// boat -> fish: the server has counted the catch. Whoever shows it later keeps its Catch, for the fish will be gone.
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
