// Plays the clips of a rig by their names. What a clip does not move goes back to where it rests.
#pragma once

#include "engine/component.h"
#include "engine/motion/animation_clip.h"
#include "engine/scene_object.h"

namespace tidewake {

class Animator : public Component {
public:
    // The parts stand as they rest. The first clip plays at once. Rigs of one kind share their clips.
    Animator& Setup(std::shared_ptr<const AnimationClips> clips);

    void Play(std::string_view clip); // from its start, also when it plays already
    const std::string& Playing() const { return (*_clips)[_clip].Name; }

protected:
    void OnUpdate() override;

private:
    // One thing that some clip moves.
    struct Slot {
        Weak<SceneObject> Part;
        Channel Moves;
        float Rest;
        float Before; // when the clip began
        float Now;
    };
    size_t SlotOf(const AnimationTrack& track);
    void Begin(size_t clip);
    void Pose(float share);

    std::shared_ptr<const AnimationClips> _clips;
    std::vector<Slot> _slots;
    std::vector<std::vector<const Curve*>> _curves; // of each clip, by slot; none for what it leaves alone
    size_t _clip = 0;
    float _time = 0;  // seconds since the clip began
    float _blend = 0; // seconds from the pose before it
};

}
