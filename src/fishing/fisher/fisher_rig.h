// The skeleton of a fisher, before it has pictures: the named parts, and the clips that move them.
#pragma once

#include "engine/motion/animator.h"
#include "model/wire_enums.h"

namespace tidewake {

struct FisherRig {
    // Creates the figure as a child of parent, with its feet at the origin.
    static SceneObject& Create(SceneObject& parent);
    // One clip for each FisherAnimationState, with the name of the state.
    static const std::shared_ptr<const AnimationClips>& Clips();
};

}
