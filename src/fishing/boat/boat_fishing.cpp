// The part of BoatEntity that handles the hook: casting, reeling, dashing and collecting.
#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "economy/goods/player_bait_manager.h"
#include "economy/reward_queue/reward_manager.h"
#include "engine/physics/joint.h"
#include "engine/physics/physics_world.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/boat/boat_states.h"
#include "fishing/fisher/fisher_controller.h"
#include "fishing/gear/kit_manager.h"
#include "fishing/hook/fishing_line_renderer.h"
#include "fishing/hook/hook_entity.h"
#include "hud/menu/game_menu_context.h"
#include "tutorial/tutorial_gates.h"

namespace tidewake {

namespace {

constexpr double HOOK_PATIENCE = 3; // seconds that a cast waits for the next hook

float InverseLerp(float from, float to, float value) {
    return from == to ? 0 : std::clamp((value - from) / (to - from), 0.f, 1.f);
}

}

bool BoatEntity::HasEnoughBait() const {
    return Hook() && _gameContext->Player().BaitManager().HasEnoughToCast(Hook()->Bait().HashedId());
}

bool BoatEntity::CanCast() const {
    return _gameContext->TutorialGates().AllowCast() && Hook() && !Hook()->IsCasted() && HasEnoughBait() &&
           !_gameContext->RewardManager().IsHandlingLevelUpRewards();
}

bool BoatEntity::IsLineOut() const {
    return _sm.IsIn(BoatStates::Casting) || _sm.IsIn(BoatStates::Released) || _sm.IsIn(BoatStates::Reeling) ||
           _sm.IsIn(BoatStates::Dashing);
}

// Reports that the player is out of bait, except while rewards are shown. The player may still be looking at what the
// last bait has caught.
void BoatEntity::OnHookCastFailed() {
    if (!Hook() || Hook()->IsCasted() || HasEnoughBait() || !_gameContext->RewardManager().IsIdle()) return;
    _gameContext->GameplayManager().Events().OutOfBaitEvent.Raise();
}

void BoatEntity::ExpectHook(uint16_t bait) {
    _chosenBait = bait;
    _awaitsHookUntil = Scene().Time().Game + HOOK_PATIENCE; // if no new hook has come by then, the old one can be cast
}

bool BoatEntity::AwaitsHook() const {
    bool isUsed = Hook() && Hook()->IsCasted(); // each hook can be cast only once
    return isUsed || Scene().Time().Game < _awaitsHookUntil;
}

void BoatEntity::CastLater(const EMInputCast& message) { // replaces an earlier cast that still waits
    Start(_waitingCast, CastLaterCR(message));
}

// Casts as soon as the new hook is there. Gives up if that takes too long, or if a menu covers the sea.
Task BoatEntity::CastLaterCR(EMInputCast message) {
    for (double end = Scene().Time().Game + HOOK_PATIENCE; AwaitsHook();) {
        co_await NextFrame();
        if (Scene().Time().Game > end || _gameContext->GameMenuContext().IsSeaCovered()) co_return;
    }
    _sm.HandleMessage(message);
}

bool BoatEntity::HandleCast(const EMInputCast& message) {
    if (!Hook()) return false;
    PlayerBaitManager& baits = _gameContext->Player().BaitManager();
    uint16_t bait = Hook()->Bait().HashedId();
    int multiplier = baits.GetBaitCastCount(bait); // read before ConsumeBait changes it
    if (!baits.ConsumeBait(bait)) return false;
    constexpr float UPRIGHT = 0.2f; // casts straight up don't turn the boat
    if (std::abs(message.Direction.X) > UPRIGHT) FaceTowards(message.Direction.X);
    ShowLineCastIndicator(multiplier);
    SetupFishingLineRenderer();
    _reelingSpeed = _gameContext->KitManager().MyAttribute(FishingAttribute::ReelingSpeed);
    _lineLength = _gameContext->KitManager().MyAttribute(FishingAttribute::LineLength);
    _fishingLineRenderer->Lock();
    After(Seconds(WIND_UP), [this, hook = _hook, direction = message.Direction, speed = message.NormalizedSpeed] {
        // If the server has removed the hook, there is no cast, but the bait stays spent.
        if (hook.Live()) Launch(*hook, direction, speed);
    });
    return true;
}

void BoatEntity::Launch(HookEntity& hook, Vec2 direction, float normalizedSpeed) {
    _gameContext->ClientContext().SendLineCast(Id());
    float most = _gameContext->KitManager().MyAttribute(FishingAttribute::CastDistanceMax);
    float distance = Lerp(0.5f * most, most, normalizedSpeed);
    float gravity = -PhysicsWorld::Above(*this)->Gravity.Y;
    // With this speed and the drag of the air, a hook that is cast at 45 degrees flies about this distance.
    float speed = std::sqrt(2 * distance * gravity);
    if (_fishingLineRenderer.Live()) _fishingLineRenderer->Unlock();
    hook.Cast(direction, speed);
    if (DistanceJoint* joint = _fisher->LineJoint()) {
        joint->Connect(hook.Swivel());
        joint->Distance = _lineLength;
    }
    Send(EMHookCasted(*this, hook));
}

void BoatEntity::SetDistanceJointLength(float length) {
    if (DistanceJoint* joint = _fisher ? _fisher->LineJoint() : nullptr) joint->Distance = length;
}

float BoatEntity::GetDistanceJointLength() const {
    DistanceJoint* joint = _fisher ? _fisher->LineJoint() : nullptr;
    return joint ? joint->Distance : _lineLength;
}

// Returns the position relative to the game's object, like HookEntity::GetPosition.
Vec2 BoatEntity::GetRodTipPosition() const {
    const SceneObject* tip = _fisher ? _fisher->RodTip() : nullptr;
    return _gameContext->Object().ToLocal((tip ? *tip : Object()).WorldPosition()).XY();
}

float BoatEntity::GetHookDistance() const {
    return Hook() ? (Hook()->GetPosition() - GetRodTipPosition()).Length() : 0;
}

bool BoatEntity::IsFullyExtended() const { return Hook() && GetHookDistance() > _lineLength; }

bool BoatEntity::HoldsFish() const { return Hook() && !Hook()->IsAvailable(); }

bool BoatEntity::CanReel() const { return Hook() && Hook()->HasBeenInWater(); }

// True if the line is too short to reach the water, so that nothing can bite.
bool BoatEntity::HangsInAir() const { return GetDistanceJointLength() < GetRodTipPosition().Y; }

void BoatEntity::TickReleased() {
    // Once the player has reeled, an empty hook can't drift away again. A fish can always pull out the whole line.
    bool holds = _reelDragEngaged && Hook() && Hook()->IsAvailable();
    SetDistanceJointLength(holds ? std::min(GetDistanceJointLength(), GetHookDistance()) : _lineLength);
    // A hook that hangs above the water can't catch anything, so it is reeled in even if the player doesn't reel.
    UpdateReelingForce(HangsInAir());
}

// While the player reels, pulls the hook until it moves towards the boat at the reel's speed.
void BoatEntity::UpdateReelingForce(bool reeling) {
    constexpr float MOST_FORCE = 2000;
    HookEntity* hook = Hook();
    if (!hook) return;
    Vec2 direction = GetForceDirection();
    if (reeling) {
        float towards = std::max(0.f, direction.Dot(hook->Velocity()));
        float target = hook->GetTotalMass() * (_reelingSpeed - towards) / Scene().Time().FixedStep;
        _reelForce = Lerp(_reelForce, std::max(0.f, target), 0.4f);
    } else {
        _reelForce = 0;
    }
    hook->ApplyForce(direction * std::min(MOST_FORCE, _reelForce));
}

// Pulls a distant hook towards the surface below the rod's tip, and a near one straight to the tip.
Vec2 BoatEntity::GetForceDirection() const {
    Vec2 tip = GetRodTipPosition(), next = Hook()->GetNextPosition();
    float far = InverseLerp(tip.Y, 3 * tip.Y, (tip - next).Length());
    return (Vec2{tip.X, tip.Y * (1 - far)} - next).Normalized();
}

bool BoatEntity::CanCollect() const {
    constexpr float IN_REACH = 0.5f;
    return Hook() && GetHookDistance() < IN_REACH;
}

void BoatEntity::HandleCollect() {
    HookEntity* hook = Hook();
    if (!hook) return;
    bool isEmpty = hook->IsAvailable();
    hook->Send(EMHookCollected(*hook, *this));
    if (isEmpty) CleanupLineRenderer(); // with a fish, the line stays visible until the server confirms the catch
}

bool BoatEntity::CanDash() const { return Hook() && Hook()->CanDash(); }

void BoatEntity::HandleDash(const EMInputDash& message) {
    Send(EMHookDashed(*this, *Hook(), message.Direction, Lerp(0.5f, 1, message.NormalizedPower) * 25));
}

void BoatEntity::HandleLineBreak(HookEntity& hook) {
    _gameContext->ClientContext().SendLineBroken(hook.Id());
    if (hook.IsAvailable())
        CleanupLineRenderer();
    else if (_fishingLineRenderer.Live())
        _fishingLineRenderer->Snap();
}

}
