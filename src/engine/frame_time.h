// The clocks of one frame. Real time goes on while the game is paused; game time is scaled and cut to the longest
// frame.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct FrameTime {
    uint64_t Frame = 0;
    double Real = 0; // seconds since the program started
    // As Real, but a picture that takes long counts for little: nobody has seen more of what moves, or could read it.
    double Seen = 0;
    float SeenStep = 0;
    double Game = 0;            // seconds of game time since the scene began
    float Step = 0;             // of game time, in this frame
    double UnscaledGame = 0;    // as Game, but not scaled
    float FixedStep = 1 / 60.f; // of physics; also the longest step of a frame
    float FixedShare =
        1;           // of the way from the fixed step before last to the last one: what physics shows in this frame
    float Scale = 1; // 0 stops the game
};

}
