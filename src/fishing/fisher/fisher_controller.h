// A fisher with skin, hat, gloves, rod and reel, in a boat or on a screen.
#pragma once

#include "engine/scene_object.h"
#include "gamedata/gear_database.h"

namespace tidewake {

class Animator;
class BoatEntity;
class DistanceJoint;
class SpriteRenderer;

class FisherController : public Component {
public:
    // If boat is null, the fisher stands on a menu screen. If the gear contains no hat or gloves, the fisher wears
    // those that belong to the skin. The fisher has no rod or reel until SetRod and SetReel are called.
    static FisherController& Create(BoatEntity* boat, SceneObject& anchor, const LoadoutConfigs& gear);

    void ApplySkin(const GearConfig* fisher); // also replaces the hat and the gloves
    void SetRod(const GearConfig* rod);       // if its picture is missing, uses the plainest rod: fishing needs one
    void SetReel(const GearConfig* reel);     // call SetRod first
    void SetAnimationState(FisherAnimationState state);
    // Bends the rod forward by this share of its largest bend, from 0 to 1. Call it in each fixed step: the rod swings
    // to its new shape like a spring.
    void PullRod(float pull);

    // The rod's tip as if the rod never bent; the line's length and the physics depend on it. Null without a rod.
    SceneObject* RodTip() const { return _rodTip.Live(); }
    SceneObject* BentTip() const { return _bentTip.Live(); } // where the line is drawn from; null without a rod
    DistanceJoint* LineJoint() const;                        // limits the length of the line; null without a rod
    SceneObject& HeadAnchor() const { return *_head; }
    const std::string& FisherId() const { return _fisherId; }

private:
    SpriteRenderer& Part(std::string_view name) const;
    void Announce(GoodsType gearType, SpriteRenderer& sprite);

    Weak<BoatEntity> _boat;
    Animator* _animator = nullptr;
    SceneObject* _head = nullptr;
    Weak<SceneObject> _rod, _reel, _rodTip, _bentTip;
    float _bend = 0, _bendSpeed = 0; // of the rod, in degrees and degrees per second
    std::string _fisherId;
};

}
