// A player's boat, with its fisher and fishing line. The owner's client moves the boat and fishes. Other clients use
// only the boat's horizontal position, and let it float on their own waves.
#pragma once

#include "app/session/entities/entity.h"
#include "app/session/entities/entity_messages.h"
#include "app/session/entities/state_machine.h"
#include "gamedata/gear_database.h"

namespace tidewake {

class FishEntity;
class FisherController;
class FishingLineRenderer;
class SpriteRenderer;
class WaterRenderer;
class ZAllocator;
struct GearConfig;
struct NetworkMessageFishCollected;

// The visible parts of a boat: one picture behind the fisher and one in front.
struct BoatHull {
    SceneObject *Pivot = nullptr, *FisherAnchor = nullptr, *Lamp = nullptr;
    SpriteRenderer* Front = nullptr;
    static BoatHull Create(SceneObject& parent, const GearConfig& boat);
};

class BoatEntity : public Entity {
public:
    static constexpr float MOST_SPEED = 15; // world units a second
    static constexpr float WIND_UP = 0.25f; // seconds of game time from a cast until the hook flies

    BoatEntity();
    static BoatEntity& Create(GameContext& gameContext, SceneObject& factory, Vec2 position, uint32_t id,
                              uint64_t ownerId, const GearConfig& boatConfig, WaterRenderer& water,
                              ZAllocator& zAllocator);

    void AddFisher(const LoadoutConfigs& loadout); // called once, when the server has sent the owner's data
    FisherController* Fisher() const { return _fisher; }
    float HalfWidth() const { return _halfWidth; }               // of the hull, in world units
    SceneObject& FisherAnchor() const { return *_fisherAnchor; } // where the fisher stands; the camera follows it
    HookEntity* Hook() const;
    bool IsReeling() const { return _isReeling; }
    bool HoldsFish() const;         // true if a fish is on the line
    FishEntity* HookedFish() const; // null unless a fish is on the line
    bool ReelDragEngaged() const { return _reelDragEngaged; }
    float GetRelativeZOffset() const;

    Event<HookEntity&> HookReadyEvent; // raised each time the boat gets a new hook
    // Calls back at once for the hull, and later for the hat, gloves, rod and reel, as soon as each has a sprite.
    void RegisterForVisualReady(const Tracked& owner,
                                std::function<void(BoatEntity&, GoodsType, SpriteRenderer&)> callback);
    void TriggerVisualReadyEvent(GoodsType gearType, SpriteRenderer& sprite);

    void SetFisherAnimationState(FisherAnimationState state);
    void ShowLineCastIndicator(int multiplier); // shows the cast's multiplier, such as "x2", unless it is 1
    void OnFishCollected(FishEntity& fish, const NetworkMessageFishCollected& message);
    void OnEntityMessage(const EntityMessage& message) override;

    // Called by the boat's states, see boat_states.cpp
    void SetMoveDirection(float direction) { _lastMoveDirection = direction; } // applies to one frame
    void TickMove();
    bool CanCast() const;
    bool IsLineOut() const; // true from the cast until the hook is back or lost
    void OnHookCastFailed();
    void ExpectHook(uint16_t bait); // call after a change of bait: casts then wait for the new hook from the server
    bool AwaitsHook() const;
    void CastLater(const EMInputCast& message);
    bool HandleCast(const EMInputCast& message);
    bool IsSwiping = false; // true until the finger that made the cast is lifted
    // True once the hook has been in the water. Reeling earlier would undo the cast.
    bool CanReel() const;
    void TickReeling() { UpdateReelingForce(true); }
    void TickReleased();
    bool HangsInAir() const;
    bool CanCollect() const;
    void HandleCollect();
    bool CanDash() const;
    void HandleDash(const EMInputDash& message);
    Vec2 GetRodTipPosition() const;
    bool IsFullyExtended() const; // true if the hook has reached the end of the line
    StateMachine<BoatEntity, EntityMessage>& SM() { return _sm; }

protected:
    StateInterpolator CreateInterpolator() override { return StateInterpolator(StateInterpolatorMode::PositionXOnly); }
    void OnFixedUpdate() override;
    void OnDestroy() override;

private:
    void Setup(WaterRenderer& water, ZAllocator& zAllocator);
    void FaceTowards(float way) { _facing = way < 0 ? -1.f : 1.f; }
    void TickBow();
    void TickWater();
    void TickRod();
    void SetHook(HookEntity& hook);
    void HandleLineBreak(HookEntity& hook);
    void SetupFishingLineRenderer();
    void CleanupLineRenderer();

    Task CastLaterCR(EMInputCast message);
    bool HasEnoughBait() const;
    void Launch(HookEntity& hook, Vec2 direction, float normalizedSpeed);
    void SetDistanceJointLength(float length);
    float GetDistanceJointLength() const;
    float GetHookDistance() const;
    Vec2 GetForceDirection() const;
    void UpdateReelingForce(bool reeling);

    StateMachine<BoatEntity, EntityMessage> _sm;
    SceneObject *_pivot = nullptr, *_fisherAnchor = nullptr;
    SpriteRenderer* _hull = nullptr;
    WaterRenderer* _water = nullptr; // lives as long as the game
    ZAllocator* _zAllocator = nullptr;
    int _zOffset = 0;
    float _halfWidth = 0;
    FisherController* _fisher = nullptr;
    Weak<HookEntity> _hook;
    uint16_t _chosenBait = 0;
    double _awaitsHookUntil = 0; // game time
    TaskHandle _waitingCast;
    Weak<FishingLineRenderer> _fishingLineRenderer;
    Event<BoatEntity&, GoodsType, SpriteRenderer&> _visualReadyEvent;
    bool _isReeling = false, _reelDragEngaged = false;
    float _currentSpeed = 0;                  // world units a second
    float _facing = 1;                        // 1 if the bow points to the right, -1 to the left
    float _lastX = 0;                         // the boat's X at the previous fixed step
    float _toHook = 0;                        // smooth distance along X from the boat to its hook
    float _lastMoveDirection = 0;             // reset to 0 by the last fixed step of each frame
    float _reelingSpeed = 0, _lineLength = 0; // from the gear at the time of the last cast
    float _reelForce = 0;
};

}
