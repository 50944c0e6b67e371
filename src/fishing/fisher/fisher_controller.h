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

    SceneObject* RodTip() const { return _rodTip.Live(); } // where the line begins; null without a rod
    DistanceJoint* LineJoint() const;                      // limits the length of the line; null without a rod
    SceneObject& HeadAnchor() const { return *_head; }
    const std::string& FisherId() const { return _fisherId; }

private:
    SpriteRenderer& Part(std::string_view name) const;
    void Announce(GoodsType gearType, SpriteRenderer& sprite);

    Weak<BoatEntity> _boat;
    Animator* _animator = nullptr;
    SceneObject* _head = nullptr;
    Weak<SceneObject> _rod, _reel, _rodTip;
    std::string _fisherId;
};

}
