#include "fishing/boat/boat_states.h"

#include "fishing/hook/hook_entity.h"

namespace tidewake {

namespace {

using Message = EntityMessage;
using Pose = FisherAnimationState;

struct BoatStateInit : BoatState {
    bool HandleMessage(BoatEntity& boat, const Message& msg) const override {
        if (msg.As<EMHookReady>()) boat.SM().ChangeState(BoatStates::Idle);
        return false; // BoatEntity handles the message, too
    }
    const char* Name() const override { return "BoatStateInit"; }
} init;

struct BoatStateIdle : BoatState {
    bool HandleMessage(BoatEntity& boat, const Message& msg) const override {
        if (auto* move = msg.As<EMInputBoatMove>()) return boat.SetMoveDirection(move->MoveDirection), true;
        auto* cast = msg.As<EMInputCast>();
        if (!cast) return false;
        if (boat.AwaitsHook())
            boat.CastLater(*cast);
        else if (!boat.CanCast())
            boat.OnHookCastFailed();
        else if (boat.HandleCast(*cast))
            boat.SM().ChangeState(BoatStates::Casting);
        return true;
    }
    const char* Name() const override { return "BoatStateIdle"; }
} idle;

// Lasts at least for the wind-up, and until the finger that made the cast is lifted. By then, another finger may
// already be waiting to reel.
struct BoatStateCasting : BoatState {
    void OnEnter(BoatEntity& boat) const override {
        boat.Send(EMDragEngaged(boat, false));
        boat.SetFisherAnimationState(Pose::cast);
    }
    bool HandleMessage(BoatEntity& boat, const Message& msg) const override {
        if (!msg.As<EMInputReeling>()) return false;
        if (!boat.IsSwiping && boat.SM().TimeInState() > BoatEntity::WIND_UP)
            boat.SM().ChangeState(BoatStates::Released);
        return true;
    }
    const char* Name() const override { return "BoatStateCasting"; }
} casting;

bool Dash(BoatEntity& boat, const Message& msg) {
    auto* dash = msg.As<EMInputDash>();
    if (!dash || !boat.CanDash()) return false;
    boat.HandleDash(*dash);
    boat.SM().ChangeState(BoatStates::Dashing);
    return true;
}

struct BoatStateReleased : BoatState {
    void OnEnter(BoatEntity& boat) const override { boat.SetFisherAnimationState(Pose::normal); }
    void OnExecute(BoatEntity& boat) const override {
        if (!boat.Hook()) return boat.SM().ChangeState(BoatStates::Idle);
        boat.TickReleased();
        if (boat.HangsInAir() && boat.CanCollect()) boat.SM().ChangeState(BoatStates::Collecting);
    }
    bool HandleMessage(BoatEntity& boat, const Message& msg) const override {
        auto* reeling = msg.As<EMInputReeling>();
        if (!reeling || !reeling->IsReeling) return Dash(boat, msg);
        if (boat.CanReel()) boat.SM().ChangeState(BoatStates::Reeling);
        return true;
    }
    const char* Name() const override { return "BoatStateReleased"; }
} released;

struct BoatStateReeling : BoatState {
    void OnEnter(BoatEntity& boat) const override {
        boat.Send(EMDragEngaged(boat, true));
        boat.Send(EMBoatReeling(boat, true));
        HookEntity* hook = boat.Hook();
        if (hook && hook->IsInWater() && hook->IsAvailable()) boat.Send(EMHookTease(boat, *hook));
        boat.SetFisherAnimationState(Pose::struggle);
    }
    void OnExecute(BoatEntity& boat) const override {
        if (!boat.Hook()) return boat.SM().ChangeState(BoatStates::Idle);
        boat.TickReeling();
        if (boat.CanCollect()) boat.SM().ChangeState(BoatStates::Collecting);
    }
    void OnExit(BoatEntity& boat) const override { boat.Send(EMBoatReeling(boat, false)); }
    bool HandleMessage(BoatEntity& boat, const Message& msg) const override {
        auto* reeling = msg.As<EMInputReeling>();
        if (!reeling || reeling->IsReeling) return Dash(boat, msg);
        boat.SM().ChangeState(BoatStates::Released);
        return true;
    }
    const char* Name() const override { return "BoatStateReeling"; }
} reeling;

struct BoatStateDashing : BoatState {
    void OnEnter(BoatEntity& boat) const override { boat.SetFisherAnimationState(Pose::dash); }
    void OnExecute(BoatEntity& boat) const override {
        if (boat.SM().TimeInState() > 0.1f) boat.SM().ChangeState(BoatStates::Released);
    }
    const char* Name() const override { return "BoatStateDashing"; }
} dashing;

struct BoatStateCollecting : BoatState {
    void OnEnter(BoatEntity& boat) const override {
        boat.SetFisherAnimationState(boat.Hook()->IsAvailable() ? Pose::sad : Pose::happy);
        boat.HandleCollect(); // sends EMHookCollected, so HandleMessage changes the state before this call returns
    }
    bool HandleMessage(BoatEntity& boat, const Message& msg) const override {
        if (!msg.As<EMHookCollected>()) return false;
        boat.SM().ChangeState(BoatStates::PostCollect);
        return true;
    }
    const char* Name() const override { return "BoatStateCollecting"; }
} collecting;

// Lasts until the player stops reeling, so that the same touch doesn't cast again.
struct BoatStatePostCollect : BoatState {
    bool HandleMessage(BoatEntity& boat, const Message& msg) const override {
        auto* reeling = msg.As<EMInputReeling>();
        if (reeling && !reeling->IsReeling) boat.SM().ChangeState(BoatStates::Idle);
        return reeling;
    }
    const char* Name() const override { return "BoatStatePostCollect"; }
} postCollect;

struct BoatGlobalStateDefault : BoatState {
    void OnExecute(BoatEntity& boat) const override {
        if (boat.IsMaster()) boat.TickMove();
    }
    bool HandleMessage(BoatEntity& boat, const Message& msg) const override {
        if (msg.As<EMLineBreak>()) {
            boat.SetFisherAnimationState(Pose::sad);
            boat.SM().ChangeState(BoatStates::Idle);
            return true;
        }
        if (!msg.As<EMDespawn>()) return false;
        boat.SM().ChangeGlobalState(BoatStates::GlobalDespawn);
        return true;
    }
    const char* Name() const override { return "BoatGlobalStateDefault"; }
} globalDefault;

struct BoatGlobalStateDespawn : BoatState {
    void OnEnter(BoatEntity& boat) const override {
        boat.Destroy();
        boat.SM().ChangeState(BoatStates::Idle);
    }
    const char* Name() const override { return "BoatGlobalStateDespawn"; }
} globalDespawn;

}

const BoatState &BoatStates::Init = init, &BoatStates::Idle = idle, &BoatStates::Casting = casting,
                &BoatStates::Released = released, &BoatStates::Reeling = reeling, &BoatStates::Dashing = dashing,
                &BoatStates::Collecting = collecting, &BoatStates::PostCollect = postCollect,
                &BoatStates::GlobalDefault = globalDefault, &BoatStates::GlobalDespawn = globalDespawn;

}
