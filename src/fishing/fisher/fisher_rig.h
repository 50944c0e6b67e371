// The jointed figure of a fisher, before it has clothes: parts by their names, and the clips they move by.
#pragma once

#include "engine/motion/animator.h"
#include "model/wire_enums.h"

namespace tidewake {

struct FisherRig {
    // Builds the figure below the parent, its feet at zero.
    static SceneObject& Create(SceneObject& parent);
    // One clip for each state of the fisher, by the state's name.
    static const std::shared_ptr<const AnimationClips>& Clips();
};

}
