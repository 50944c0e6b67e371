// The baited hook at the end of a fishing line, moved by the client of the player who cast it. The server sends a new
// hook for each cast.
#pragma once

#include "app/session/entities/decorator.h"
#include "app/session/entities/entity.h"

namespace tidewake {

class BoatEntity;
class FishingLineController;
class RigidBody;
struct BaitConfig;

class HookEntity : public Entity {
public:
    HookEntity();
    ~HookEntity() override;
    static HookEntity& Create(GameContext& gameContext, SceneObject& factory, Vec2 position, uint32_t id,
                              uint64_t ownerId, const BaitConfig& baitConfig);

    void Cast(Vec2 direction, float power); // power: speed in world units a second
    bool CanDash() const { return IsAvailable() && _airDashCount <= 0; }
    bool IsAvailable() const { return !HookedEntity(); }
    bool IsInWater() const { return Position().Y < 0; }
    bool IsCasted() const { return _isCasted; }
    bool HasBeenInWater() const { return _hasBeenInWater; }
    void BreakLine(); // also called when a fish tears itself loose

    // Positions are relative to the GameContext's object.
    Vec2 GetPosition() const;
    Vec2 GetNextPosition() const; // where the hook will be after the next fixed step
    Vec2 Velocity() const;
    float GetTotalMass() const; // including a hooked fish
    void ApplyForce(Vec2 force);

    BoatEntity* Boat() const; // the boat of the player who cast the hook; null until that boat exists
    const BaitConfig& Bait() const { return *_baitConfig; }
    Entity* HookedEntity() const { return _hookedEntity.Live(); }
    void SetHookedEntity(Entity* entity) { _hookedEntity = entity; }
    RigidBody* Body() const { return _body; } // null before the cast
    RigidBody* Swivel() const;
    SceneObject& Target() const { return *_target; } // where fish bite
    // Null for other players' hooks, and once the line has broken.
    FishingLineController* LineController() const { return _lineController.get(); }

    void OnEntityMessage(const EntityMessage& message) override;

protected:
    void OnFixedUpdate() override;
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    Task FindBoatCR();
    bool FindBoat();
    void SetupPhysics();
    void UpdateBodyPhysics();
    void TickLine();
    void Dash(Vec2 direction, float power);

    const BaitConfig* _baitConfig = nullptr;
    SceneObject* _target = nullptr;
    Weak<SceneObject> _anchor; // the rod's tip
    Weak<BoatEntity> _boat;
    Weak<Entity> _hookedEntity;
    std::unique_ptr<FishingLineController> _lineController;
    RigidBody* _body = nullptr;
    Weak<RigidBody> _swivel; // between line and hook
    int _airDashCount = 0;   // dashes in the air since the cast, or since the hook was last in water
    float _zOffset = 0;
    bool _isCasted = false, _hasBeenInWater = false, _locked = true, _isLineStrain = false;
};

// A hook that is stuck in a fish's mouth.
class HookDecorator : public Decorator {
public:
    static HookDecorator& Create(GameContext& gameContext, uint32_t id, Entity& parent, const BaitConfig& baitConfig);
};

// Creates the picture of a baited hook. Its child "Target" is the point at which fish bite.
SceneObject& CreateHookPicture(SceneObject& parent, const BaitConfig& baitConfig);

}
