// A fish in the sea. The server swims it; while it hangs on this client's hook, this client does.
#pragma once

#include "app/session/entities/entity.h"
#include "app/session/entities/entity_messages.h"
#include "app/session/entities/state_machine.h"
#include "fishing/fish/fish_brain.h"
#include "fishing/fish/fish_steering.h"
#include "fishing/world/sea_order.h"

namespace tidewake {

class EntityFader;
class FishAnimator;
class FishRim;
class HingeJoint;
class RigidBody;
class ZAllocator;
struct FishConfig;

class FishEntity : public Entity {
public:
    FishEntity();
    // None, with a warning, for an unknown species
    static FishEntity* Create(GameContext& gameContext, SceneObject& factory, Vec2 position, uint32_t id,
                              uint64_t ownerId, uint16_t fishHashedId, ZAllocator& zAllocator, float scaleFactor,
                              int hp);

    const FishConfig& Config() const { return *_fishConfig; }
    float ScaleFactor() const { return Lerp(_naturalScaleFactor, 2, _scaleFactorBonus); }
    float FishLength() const; // metres
    enum Rating Rating() const;
    CaughtFish Caught() const; // as the screens show it later
    int MaxHP() const;
    int HP() const { return std::max(0, _hp); }
    bool IsHurt() const { return _hp < MaxHP(); }
    void SetHP(int hp) { _hp = hp; }
    void ForceToScaleFactor(float scale); // as the server has measured it
    bool IsStunned() const { return Scene().Time().Game < _stunEnd; }
    bool IsVisible() const; // shown, and in some camera's view
    bool IsInWater() const { return Position().Y < 0; }
    HookEntity* BitHook() const;
    float GetMaxSpeed() const; // world units a second
    float GetMaxForce() const;
    float GetRelativeZOffset() const { return float(_zOffset) - SeaOrder::Fish; }

    void AttachToHook(HookEntity& hook, float scaleBonus);
    void DetachFromHook(HookEntity* hook, bool catched);
    void HandleHookEscape(); // tears itself loose
    void FadeIn();           // once the player may see fish
    void FadeOut();
    void Simulate();        // one fixed step of a fish that this client swims
    void UpdateSwimSpeed(); // of one that is shown from its states

    FishAnimator& Animator() const { return *_animator; }
    SceneObject& MouthPivot() const { return *_mouthPivot; }
    FishSteering Steering{*this};
    FishBrain Brain;
    bool IsFighting = false;
    bool Passive = false; // rests on the hook and hangs as it likes
    RigidBody& Body() const { return *_body; }
    StateMachine<FishEntity, EntityMessage>& SM() { return _sm; }

    void OnEntityMessage(const EntityMessage& message) override;
    void AttachDecorator(Decorator& decorator) override;

protected:
    void OnFixedUpdate() override;
    void OnDestroy() override;

private:
    void Setup(ZAllocator& zAllocator);
    void SetupScale(bool animated);
    void JumpToHook(const HookEntity& hook);
    void StandOut(bool standsOut); // the one on the player's own line
    void KeepInSea();
    void UpdateFacing();
    Vec2 GetAt() const; // where it heads; the drawings face left

    StateMachine<FishEntity, EntityMessage> _sm;
    ZAllocator* _zAllocator = nullptr;
    const FishConfig* _fishConfig = nullptr;
    FishAnimator* _animator = nullptr;
    FishRim* _rim = nullptr;
    EntityFader* _fader = nullptr;
    RigidBody* _body = nullptr;
    SceneObject *_pivot = nullptr, *_spritePivot = nullptr, *_mouthPivot = nullptr;
    Weak<HookEntity> _bitHook;
    Weak<HingeJoint> _hinge;
    Vec2 _steering;
    float _naturalScaleFactor = 1; // 1 to 2
    float _scaleFactorBonus = 0;   // of the way from there to 2
    int _hp = 0, _zOffset = 0;
    double _stunEnd = 0; // game time
    bool _fadedIn = false;
    float _lastSpeed = 0, _lastAcceleration = 0;
    Vec2 _lastPosition;
    float _lastSign = 0;
};

}
