// A player's boat, with the fisher in it and a line out of it. Whoever owns it steers and fishes; the others see it
// where it is, and ride it over their own water.
#pragma once

#include "app/session/entities/entity.h"
#include "app/session/entities/entity_messages.h"
#include "app/session/entities/state_machine.h"
#include "gamedata/gear_database.h"

namespace tidewake {

class FisherController;
class FishingLineRenderer;
class SpriteRenderer;
class WaterRenderer;
class ZAllocator;
struct GearConfig;
struct NetworkMessageFishCollected;

// What is seen of a boat: one picture behind the fisher and one in front.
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

    void AddFisher(const LoadoutConfigs& loadout); // once, when the owner's gear is known
    FisherController* Fisher() const { return _fisher; }
    SceneObject& FisherAnchor() const { return *_fisherAnchor; } // what the camera follows
    HookEntity* Hook() const;
    bool IsReeling() const { return _isReeling; }
    bool HoldsFish() const; // on the line
    bool ReelDragEngaged() const { return _reelDragEngaged; }
    float GetRelativeZOffset() const;

    Event<HookEntity&> HookReadyEvent; // each time a hook is bound
    // For each sprite of the boat, its fisher and their gear, once it is there; the hull is told at once.
    void RegisterForVisualReady(const Tracked& owner,
                                std::function<void(BoatEntity&, GoodsType, SpriteRenderer&)> callback);
    void TriggerVisualReadyEvent(GoodsType gearType, SpriteRenderer& sprite);

    void SetFisherAnimationState(FisherAnimationState state);
    void ShowLineCastIndicator(int multiplier); // only above 1
    void OnFishCollected(FishEntity& fish, const NetworkMessageFishCollected& message);
    void OnEntityMessage(const EntityMessage& message) override;

    // What the states let it do
    void SetMoveDirection(float direction) { _lastMoveDirection = direction; } // for one fixed step
    void TickMove();
    bool CanCast() const;
    bool IsLineOut() const; // from the cast until the hook is back or lost
    void OnHookCastFailed();
    void ExpectHook(uint16_t bait); // it comes with the server's answer, and a cast waits for it
    bool AwaitsHook() const;
    void CastLater(const EMInputCast& message);
    bool HandleCast(const EMInputCast& message);
    bool IsSwiping = false; // the finger that cast has not been lifted since
    bool CanReel() const;   // not before the splash: who holds early would throw the cast away
    void TickReeling() { UpdateReelingForce(true); }
    void TickReleased();
    bool CanCollect() const;
    void HandleCollect();
    bool CanDash() const;
    void HandleDash(const EMInputDash& message);
    bool IsFullyExtended() const; // the whole line is out
    StateMachine<BoatEntity, EntityMessage>& SM() { return _sm; }

protected:
    StateInterpolator CreateInterpolator() override { return StateInterpolator(StateInterpolatorMode::PositionXOnly); }
    void OnFixedUpdate() override;
    void OnDestroy() override;

private:
    void Setup(WaterRenderer& water, ZAllocator& zAllocator);
    void TickWater();
    void SetHook(HookEntity& hook);
    void HandleLineBreak(HookEntity& hook);
    void SetupFishingLineRenderer();
    void CleanupLineRenderer();

    Task CastLaterCR(EMInputCast message);
    bool HasEnoughBait() const;
    void Launch(HookEntity& hook, Vec2 direction, float normalizedSpeed);
    void SetDistanceJointLength(float length);
    float GetDistanceJointLength() const;
    Vec2 GetRodTipPosition() const;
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
    float _lastMoveDirection = 0;             // the next fixed step takes it
    float _reelingSpeed = 0, _lineLength = 0; // as the gear was at the last cast
    float _reelForce = 0;
};

}
