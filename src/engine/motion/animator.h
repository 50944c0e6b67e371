// Plays the animation clips of a rig by name. Parts that a clip doesn't move return to their rest position.
#pragma once

#include "engine/component.h"
#include "engine/motion/animation_clip.h"
#include "engine/scene_object.h"

namespace tidewake {

class Animator : public Component {
public:
    // Call it while all parts are in their rest position. The first clip starts immediately. Rigs of the same kind can
    // share their clips.
    Animator& Setup(std::shared_ptr<const AnimationClips> clips);

    void Play(std::string_view clip); // starts from the beginning, even if the clip is already playing
    const std::string& Playing() const { return (*_clips)[_clip].Name; }

protected:
    void OnUpdate() override;

private:
    // One channel of one part. Each channel that at least one clip changes has a slot.
    struct Slot {
        Weak<SceneObject> Part;
        Channel Moves;
        float Rest;
        float Before; // the value when the current clip began
        float Now;
    };
    size_t SlotOf(const AnimationTrack& track);
    void Begin(size_t clip);
    void Pose(float share);

    std::shared_ptr<const AnimationClips> _clips;
    std::vector<Slot> _slots;
    std::vector<std::vector<const Curve*>> _curves; // by clip and slot; null if the clip doesn't change the slot
    size_t _clip = 0;
    float _time = 0;  // seconds since the clip began
    float _blend = 0; // seconds to blend in from the previous pose
};

}
