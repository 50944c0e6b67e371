// A fish in the sea. The server moves it, except while it hangs on a player's hook. Then that player's client moves it.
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
struct FishTrait;

class FishEntity : public Entity {
public:
    // Seconds for which this player sees a fish that has escaped from the line as clearly as on the line.
    static constexpr float ESCAPE = 1.4f;

    FishEntity();
    // Returns null, with a warning, if the species is unknown.
    static FishEntity* Create(GameContext& gameContext, SceneObject& factory, Vec2 position, uint32_t id,
                              uint64_t ownerId, uint16_t fishHashedId, ZAllocator& zAllocator, float scaleFactor,
                              int hp);

    const FishConfig& Config() const { return *_fishConfig; }
    float ScaleFactor() const { return Lerp(_naturalScaleFactor, 2, _scaleFactorBonus); }
    float FishLength() const;  // metres
    float DrawnLength() const; // world units
    float DrawnHeight() const; // world units; as high as the fish is long if it hangs straight down
    Vec2 DrawnMiddle() const;  // in the world; not Position() if the picture is mirrored, see UpdateFacing
    // How strong the fish looks while it pulls: from 0 for a small common fish to 1 for a large legendary fish.
    float PullStrength() const;
    // How much the bite still shakes the fish, the line and the rod: falls from 1 to 0 within half a second. Always 0
    // for fish that are not on this player's line.
    float BiteJerk() const;
    double BittenAt() const { return _bittenAt; } // game time of the latest bite on this player's hook
    enum Rating Rating() const;
    CaughtFish Caught() const; // the data that screens show after the catch
    int MaxHP() const;
    int HP() const { return std::max(0, _hp); }
    bool IsHurt() const { return _hp < MaxHP(); }
    void SetHP(int hp) { _hp = hp; }
    void ForceToScaleFactor(float scale); // replaces the size with the one that the server sends for the catch
    bool IsStunned() const { return Scene().Time().Game < _stunEnd; }
    bool IsVisible() const; // true if it has faded in and is in a camera's view
    bool IsInWater() const { return Position().Y < 0; }
    HookEntity* BitHook() const;
    float GetMaxSpeed() const; // world units a second
    float GetMaxForce() const;
    float GetRelativeZOffset() const { return float(_zOffset) - SeaOrder::Fish; }

    void AttachToHook(HookEntity& hook, float scaleBonus);
    void DetachFromHook(HookEntity* hook, bool catched);
    void HandleHookEscape(); // breaks the line that holds the fish
    void FadeIn();           // does nothing while the tutorial still hides the fish
    void FadeOut();
    void Simulate();        // one fixed step of a fish that this client controls
    void UpdateSwimSpeed(); // animates a fish that another client or the server controls
    // Until EndPhotoPose, the fish's picture hangs by its mouth, and is at most this wide, in world units.
    void PoseForPhoto(bool facesRight, float widest);
    void EndPhotoPose();
    void SetInPhotos(bool isIn) { _pivot->SetScale(isIn ? 1 : 0); } // call it only while a photo is being taken

    FishAnimator& Animator() const { return *_animator; }
    SceneObject& MouthPivot() const { return *_mouthPivot; }
    FishSteering Steering{*this};
    FishBrain Brain;
    bool IsFighting = false;
    bool Passive = false; // true while the fish rests on the hook and turns freely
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
    void StandOut(bool standsOut); // marks the fish on this player's line
    void KeepInSea();
    Vec2 SizeTurnedBy(float degrees) const; // world units; width and height of the drawn fish at this rotation
    void UpdateFacing();
    void Thrash();
    void PlacePicture();
    Vec2 GetAt() const; // the direction that the fish faces; left if it isn't rotated

    StateMachine<FishEntity, EntityMessage> _sm;
    ZAllocator* _zAllocator = nullptr;
    const FishConfig* _fishConfig = nullptr;
    const FishTrait* _trait = nullptr;
    FishAnimator* _animator = nullptr;
    FishRim* _rim = nullptr;
    EntityFader* _fader = nullptr;
    RigidBody* _body = nullptr;
    SceneObject *_pivot = nullptr, *_spritePivot = nullptr, *_mouthPivot = nullptr;
    Weak<HookEntity> _bitHook;
    Weak<HingeJoint> _hinge;
    Vec2 _steering;
    float _naturalScaleFactor = 1; // 1 to 2
    float _scaleFactorBonus = 0;   // from 0 to 1: how far the size is raised towards 2
    int _hp = 0, _zOffset = 0;
    double _bittenAt = -INFINITY; // game time
    double _stunEnd = 0;          // game time
    double _standsOutUntil = 0;   // game time; set when the fish escapes
    bool _fadedIn = false;
    float _lastSpeed = 0, _lastAcceleration = 0;
    Vec2 _lastPosition;
    float _lastSign = 0;
    float _thrash = 0; // how far the fish swings from side to side, from 0 to 1
    Vec2 _stretch;     // how much longer and higher the fish is drawn, as a share of its size
};

}
