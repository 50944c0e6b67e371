// Easing functions: how far a value has moved after a given share of its time.
#pragma once

#include "engine/standard.h"

namespace tidewake {

enum class Ease : uint8_t {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    OutExpo,
    OutBack,    // overshoots a little, then returns
    OutElastic, // swings around its end value
    Berp,       // overshoots, swings back slightly too far, and settles; for buttons and labels
    Punch,      // swings away and back to the start value, like something that was hit
};

// Returns 0 for 0 and 1 for 1, except for Punch, which returns 0 for both. In between, OutBack, OutElastic, Berp and
// Punch may go below 0 or above 1.
float Eased(Ease ease, float share);

}
