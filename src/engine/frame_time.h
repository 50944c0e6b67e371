// The times of one frame. Real time continues while the game is paused. Game time is multiplied by Scale, and falls
// behind in very slow frames.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct FrameTime {
    uint64_t Frame = 0;
    double Real = 0; // seconds since the program started
    // Like Real, but each frame counts for at most 0.1 seconds. Used for things that the player must have time to see,
    // even if frames are slow.
    double Seen = 0;
    float SeenStep = 0;
    double Game = 0;            // seconds of game time since the scene began
    float Step = 0;             // seconds of game time in this frame
    double UnscaledGame = 0;    // like Game, but without Scale
    float FixedStep = 1 / 60.f; // seconds per physics step
    int FixedStepsLeft = 0;     // how many more physics steps follow in this frame
    // Where moving objects are drawn between their last two physics positions: 0 is the earlier position, 1 the latest.
    float FixedShare = 1;
    float Scale = 1; // 0 stops the game
};

}
