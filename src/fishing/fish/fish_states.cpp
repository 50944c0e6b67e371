#include "fishing/fish/fish_states.h"

#include "engine/physics/rigid_body.h"
#include "engine/random.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish/fish_animator.h"
#include "fishing/hook/hook_entity.h"

namespace tidewake {

namespace {

using Message = EntityMessage;

// If this client no longer owns the fish, leaves it to the server and returns true. A client controls a fish only while
// the fish hangs on its player's hook.
bool LeavesToServer(FishEntity& fish) {
    if (fish.IsMaster()) return false;
    fish.SM().ChangeGlobalState(FishStates::GlobalSlave);
    return true;
}

void TargetBoat(FishEntity& fish) {
    if (fish.BitHook() && fish.BitHook()->Boat())
        fish.Steering.SetTarget(*fish.BitHook()->Boat());
    else
        LogWarning("Fish is supposed to be hooked!");
}

void Keep(FishEntity& fish, const char* idea) {
    fish.Brain.Remember(idea, fish.Scene().Time().Game + Random::Global().Float(0.5f, 1.5f));
}

struct FishStatePuppet : FishState {
    void OnEnter(FishEntity& fish) const override { fish.Send(EMFishPuppeted(fish)); }
    const char* Name() const override { return "FishStatePuppet"; }
} puppet;

struct FishStateAttack : FishState {
    void OnEnter(FishEntity& fish) const override {
        constexpr float CHARGE = 10; // distance in world units to the point that the fish swims towards
        TargetBoat(fish);
        float turn = fish.Object().Rotation() * DEGREES;
        Vec2 ahead = fish.Position().XY() - Vec2{std::cos(turn), std::sin(turn)} * CHARGE;
        fish.Steering.SetTarget(Vec2{ahead.X, std::min(-1.f, ahead.Y)});
        fish.Steering.SetBehaviors(FishSteeringBehavior::Seek);
        fish.Steering.SetSeekUrgency(Urgency::Top);
        fish.Steering.SetSeekBoost(1000);
        fish.Send(EMFishAttack(fish, fish.BitHook()));
    }
    void OnExecute(FishEntity& fish) const override {
        if (LeavesToServer(fish) || fish.SM().TimeInState() <= 0.2f) return;
        if (fish.BitHook() && fish.HP() > 0) return fish.HandleHookEscape();
        fish.SM().ChangeState(fish.IsStunned() ? FishStates::HookedStunned : FishStates::HookedFighting);
    }
    void OnExit(FishEntity& fish) const override { fish.Steering.ClearSeekBoost(); }
    const char* Name() const override { return "FishStateAttack"; }
} attack;

struct FishStateHookedFighting : FishState {
    void OnEnter(FishEntity& fish) const override {
        TargetBoat(fish);
        fish.Steering.SetBehaviors(FishSteeringBehavior::Flee);
        fish.Steering.SetFleeUrgency(Urgency::Top);
        Keep(fish, "hookedFighting");
        fish.IsFighting = true;
        fish.Animator().SetForceMaxAnimationSpeed(true);
        fish.Animator().SetMouthOpened(true);
        fish.Send(EMFishFight(fish, true));
    }
    void OnExecute(FishEntity& fish) const override {
        if (!LeavesToServer(fish) && fish.Brain.Forgot("hookedFighting", fish.Scene().Time().Game))
            fish.SM().ChangeState(FishStates::HookedResting);
    }
    void OnExit(FishEntity& fish) const override {
        fish.IsFighting = false;
        fish.Animator().SetForceMaxAnimationSpeed(false);
        fish.Animator().SetMouthOpened(false);
        fish.Send(EMFishFight(fish, false));
    }
    const char* Name() const override { return "FishStateHookedFighting"; }
} hookedFighting;

struct FishStateHookedResting : FishState {
    void OnEnter(FishEntity& fish) const override {
        fish.Steering.ClearBehaviors();
        Keep(fish, "hookedResting");
        fish.Passive = true;
    }
    void OnExecute(FishEntity& fish) const override {
        if (!LeavesToServer(fish) && fish.Brain.Forgot("hookedResting", fish.Scene().Time().Game))
            fish.SM().ChangeState(FishStates::HookedFighting);
    }
    void OnExit(FishEntity& fish) const override { fish.Passive = false; }
    const char* Name() const override { return "FishStateHookedResting"; }
} hookedResting;

struct FishStateHookedStunned : FishState {
    void OnEnter(FishEntity& fish) const override { fish.Steering.ClearBehaviors(); }
    void OnExecute(FishEntity& fish) const override {
        if (!LeavesToServer(fish) && !fish.IsStunned()) fish.SM().ChangeState(FishStates::HookedFighting);
    }
    const char* Name() const override { return "FishStateHookedStunned"; }
} hookedStunned;

struct FishStateHookedTutorialResting : FishState {
    void OnEnter(FishEntity& fish) const override { fish.Steering.ClearBehaviors(); }
    bool HandleMessage(FishEntity& fish, const Message& msg) const override {
        auto* tutorial = msg.As<EMFishFightTutorial>();
        if (!tutorial || tutorial->IsTutorialActive) return false;
        fish.SM().ChangeState(FishStates::HookedFighting);
        return true;
    }
    const char* Name() const override { return "FishStateHookedTutorialResting"; }
} hookedTutorialResting;

struct FishGlobalStateDefault : FishState {
    void OnEnter(FishEntity& fish) const override { fish.FadeIn(); }
    void OnExecute(FishEntity& fish) const override {
        fish.SM().ChangeGlobalState(fish.IsMaster() ? FishStates::GlobalMaster : FishStates::GlobalSlave);
    }
    const char* Name() const override { return "FishGlobalStateDefault"; }
} globalDefault;

struct FishGlobalStateSlave : FishState {
    void OnEnter(FishEntity& fish) const override {
        fish.Body().Simulated = false;
        fish.SM().ChangeState(FishStates::Puppet);
    }
    void OnExecute(FishEntity& fish) const override {
        if (fish.Synced())
            fish.FadeIn();
        else
            fish.FadeOut();
        fish.UpdateSwimSpeed();
    }
    bool HandleMessage(FishEntity& fish, const Message& msg) const override {
        if (auto* hooked = msg.As<EMFishHooked>()) {
            fish.SetHP(fish.HP() - hooked->Damage);
            if (!hooked->Hook->IsMaster()) return true;
            fish.AttachToHook(*hooked->Hook, hooked->ScaleBonus);
            fish.SM().ChangeGlobalState(FishStates::GlobalMaster);
            fish.SM().ChangeState(FishStates::Attack);
            return true;
        }
        if (!msg.As<EMDespawn>()) return false;
        fish.SM().ChangeGlobalState(FishStates::GlobalDespawn);
        return true;
    }
    const char* Name() const override { return "FishGlobalStateSlave"; }
} globalSlave;

struct FishGlobalStateMaster : FishState {
    void OnEnter(FishEntity& fish) const override {
        fish.FadeIn();
        fish.Body().Simulated = true;
    }
    void OnExecute(FishEntity& fish) const override { fish.Simulate(); }
    bool HandleMessage(FishEntity& fish, const Message& msg) const override {
        if (auto* collected = msg.As<EMFishCollected>()) {
            fish.DetachFromHook(collected->Boat->Hook(), true);
            fish.SM().ChangeGlobalState(FishStates::GlobalCaptured);
        } else if (auto* free = msg.As<EMFishFree>()) {
            fish.DetachFromHook(free->Hook, false);
            fish.SM().ChangeGlobalState(FishStates::GlobalSlave);
        } else if (msg.As<EMDespawn>()) {
            fish.SM().ChangeGlobalState(FishStates::GlobalDespawn);
        } else if (auto* tutorial = msg.As<EMFishFightTutorial>(); tutorial && tutorial->IsTutorialActive) {
            fish.SM().ChangeState(FishStates::HookedTutorialResting);
        } else {
            return false;
        }
        return true;
    }
    const char* Name() const override { return "FishGlobalStateMaster"; }
} globalMaster;

struct FishGlobalStateCaptured : FishState {
    void OnEnter(FishEntity& fish) const override {
        fish.Steering.ClearBehaviors();
        fish.SM().ChangeState(FishStates::Puppet);
        fish.Body().Simulated = false;
        fish.Animator().Object().SetActive(false);
    }
    const char* Name() const override { return "FishGlobalStateCaptured"; }
} globalCaptured;

// Ends what the fish was doing, fades it out and destroys it. No other state follows.
struct FishGlobalStateDespawn : FishState {
    void OnEnter(FishEntity& fish) const override {
        fish.SM().ChangeState(FishStates::Puppet);
        fish.Body().Simulated = false;
        fish.FadeOut();
    }
    void OnExecute(FishEntity& fish) const override {
        if (fish.SM().TimeInGlobalState() > 0.5f) fish.Destroy();
    }
    const char* Name() const override { return "FishGlobalStateDespawn"; }
} globalDespawn;

}

const FishState &FishStates::Puppet = puppet, &FishStates::Attack = attack,
                &FishStates::HookedFighting = hookedFighting, &FishStates::HookedResting = hookedResting,
                &FishStates::HookedStunned = hookedStunned, &FishStates::HookedTutorialResting = hookedTutorialResting,
                &FishStates::GlobalDefault = globalDefault, &FishStates::GlobalSlave = globalSlave,
                &FishStates::GlobalMaster = globalMaster, &FishStates::GlobalCaptured = globalCaptured,
                &FishStates::GlobalDespawn = globalDespawn;

}
