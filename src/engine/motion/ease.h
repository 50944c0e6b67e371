// Shapes of motion: how far a value has come when a share of its time is over.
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
    OutBack,    // a little too far, then back
    OutElastic, // swings around its end
    Berp,       // overshoots and settles: the bounce of buttons and labels
    Punch,      // out and back to the start, swinging: for a value that is only knocked
};

// 0 at 0 and 1 at 1, but for Punch, which is 0 at both. The last three leave the range from 0 to 1 on the way.
float Eased(Ease ease, float share);

}
