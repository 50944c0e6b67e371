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
    // Without a boat it stands on a screen. Hat and gloves may be none: then the skin's own stay. The hands are empty.
    static FisherController& Create(BoatEntity* boat, SceneObject& anchor, const LoadoutConfigs& gear);

    void ApplySkin(const GearConfig* fisher); // also over a hat and gloves put on before
    void SetRod(const GearConfig* rod);       // a missing drawing gets the plainest rod: without one nobody can fish
    void SetReel(const GearConfig* reel);     // needs a rod
    void SetAnimationState(FisherAnimationState state);

    SceneObject* RodTip() const { return _rodTip.Live(); } // where the line begins; none without a rod
    DistanceJoint* LineJoint() const;                      // holds what hangs on the line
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
