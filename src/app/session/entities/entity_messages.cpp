// The constructors are here because they need the full types of the entities, which the header only declares.
#include "app/session/entities/entity_messages.h"

#include "common/text_format.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/hook/hook_entity.h"

namespace tidewake {

EMInputBoatMove::EMInputBoatMove(BoatEntity& boat, float moveDirection)
    : EntityMessage(nullptr, &boat)
    , Boat(&boat)
    , MoveDirection(moveDirection) {}
EMInputCast::EMInputCast(BoatEntity& boat, Vec2 direction, float normalizedSpeed)
    : EntityMessage(nullptr, &boat)
    , Boat(&boat)
    , Direction(direction)
    , NormalizedSpeed(normalizedSpeed) {}
EMInputDash::EMInputDash(BoatEntity& boat, Vec2 direction, float normalizedPower)
    : EntityMessage(nullptr, &boat)
    , Boat(&boat)
    , Direction(direction)
    , NormalizedPower(normalizedPower) {}
EMInputReeling::EMInputReeling(BoatEntity& boat, bool isReeling)
    : EntityMessage(nullptr, &boat)
    , Boat(&boat)
    , IsReeling(isReeling) {}

EMHookReady::EMHookReady(HookEntity& hook, BoatEntity& boat) : EntityMessage(&hook, &boat), Hook(&hook), Boat(&boat) {}
EMDragEngaged::EMDragEngaged(BoatEntity& boat, bool isEngaged)
    : EntityMessage(&boat, &boat)
    , Boat(&boat)
    , IsEngaged(isEngaged) {}
EMBoatReeling::EMBoatReeling(BoatEntity& boat, bool isReeling)
    : EntityMessage(&boat, &boat)
    , Boat(&boat)
    , IsReeling(isReeling) {}
EMHookCasted::EMHookCasted(BoatEntity& boat, HookEntity& hook)
    : EntityMessage(&boat, &hook)
    , Boat(&boat)
    , Hook(&hook) {}
EMHookTease::EMHookTease(BoatEntity& boat, HookEntity& hook) : EntityMessage(&boat, &hook), Boat(&boat), Hook(&hook) {}
EMHookDashed::EMHookDashed(BoatEntity& boat, HookEntity& hook, Vec2 direction, float power)
    : EntityMessage(&boat, &hook)
    , Boat(&boat)
    , Hook(&hook)
    , Direction(direction)
    , Power(power) {}
EMHookCollected::EMHookCollected(HookEntity& hook, BoatEntity& boat)
    : EntityMessage(&hook, &boat)
    , Boat(&boat)
    , Hook(&hook) {}

EMFishHooked::EMFishHooked(HookEntity& hook, FishEntity& fish, int damage, float scaleBonus, bool criticalHit,
                           float stunDuration)
    : EntityMessage(&hook, &fish)
    , Hook(&hook)
    , Fish(&fish)
    , Damage(damage)
    , ScaleBonus(scaleBonus)
    , CriticalHit(criticalHit)
    , StunDuration(stunDuration) {}
EMFishAttack::EMFishAttack(FishEntity& fish, HookEntity* hook) : EntityMessage(&fish, hook), Fish(&fish), Hook(hook) {}
EMFishFight::EMFishFight(FishEntity& fish, bool isFighting)
    : EntityMessage(&fish, nullptr)
    , Fish(&fish)
    , IsFighting(isFighting) {}
EMFishFightTutorial::EMFishFightTutorial(FishEntity& fish, bool isTutorialActive)
    : EntityMessage(nullptr, &fish)
    , IsTutorialActive(isTutorialActive) {}
EMLineStrain::EMLineStrain(HookEntity& hook, BoatEntity& boat, bool isLineStrain)
    : EntityMessage(&hook, &boat)
    , Hook(&hook)
    , Boat(&boat)
    , IsLineStrain(isLineStrain) {}
EMLineBreak::EMLineBreak(HookEntity& hook, BoatEntity& boat, FishEntity* fish, LineBreakReason reason)
    : EntityMessage(&hook, &boat)
    , Hook(&hook)
    , Boat(&boat)
    , Fish(fish)
    , Reason(reason) {}
EMFishFree::EMFishFree(HookEntity& hook, FishEntity& fish) : EntityMessage(&hook, &fish), Hook(&hook), Fish(&fish) {}
EMFishPuppeted::EMFishPuppeted(FishEntity& fish) : EntityMessage(&fish, nullptr), Fish(&fish) {}
EMFishZapped::EMFishZapped(Entity* zapper, FishEntity& fish)
    : EntityMessage(zapper, &fish)
    , Zapper(zapper)
    , Fish(&fish) {}

EMFishCollected::EMFishCollected(BoatEntity& boat, FishEntity& fish, FishCatch caught)
    : EntityMessage(&boat, &fish)
    , Boat(&boat)
    , Fish(&fish)
    , Catch(caught) {}

}
