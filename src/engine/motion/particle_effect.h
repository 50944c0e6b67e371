// A swarm of small pictures, as data: how they come, move and go. Lengths are world units, angles degrees, times
// seconds.
#pragma once

#include "engine/motion/curve.h"
#include "engine/vector.h"

namespace tidewake {

// Each particle draws its own value from it, evenly.
struct Range {
    constexpr Range(float both) : Min(both), Max(both) {}
    constexpr Range(float min, float max) : Min(min), Max(max) {}
    float Min, Max;
};

struct ParticleBurst {
    float Time = 0; // since the start, or since the last loop began
    int Count = 10;
};

struct ParticleEffect {
    // When they come
    float Duration = 1;
    bool Loop = false;
    float Rate = 0;                      // particles a second
    std::vector<ParticleBurst> Bursts{}; // by their times
    int Most = 200;                      // alive at once

    // How they begin
    Vec2 Area{}; // a box around the object, in which they appear
    Range Life = 1;
    Range Speed = 1;
    float Direction = 90; // up
    float Spread = 360;   // the whole angle of the cone they fly into
    Range Size = 0.2f;    // height; the width is the picture's
    Range Rotation = 0;
    Range Spin = 0;                      // a second
    std::vector<std::string> Pictures{}; // resource paths; one is drawn by lot. Without any they are plain squares
    std::vector<Color> Colors{WHITE};    // likewise

    // How they live
    Vec2 Pull{};            // gains this speed each second: gravity, buoyancy, wind
    float Drag = 0;         // a step of t seconds leaves v / (1 + t · Drag)
    Curve SizeOverLife = 1; // from 0 to 1; multiplies
    Curve AlphaOverLife = 1;
    std::optional<Color> TurnsInto{}; // the colour at the end

    bool Additive = false;    // adds light instead of covering
    bool FacesWay = false;    // the picture's right side goes ahead: drops, sparks
    bool StaysBehind = false; // when the object moves: trails. Otherwise the whole swarm moves with it
};

}
