// Describes a particle effect: how small pictures appear, move and vanish. Lengths are in world units, angles in
// degrees, times in seconds.
#pragma once

#include "engine/motion/curve.h"
#include "engine/render/mesh.h"

namespace tidewake {

// A range from which each particle gets its own random value.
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
    // When particles appear
    float Duration = 1;
    bool Loop = false;
    float Rate = 0;                      // particles per second
    std::vector<ParticleBurst> Bursts{}; // sorted by time
    int Most = 200;                      // limit for the number of particles at the same time

    // How particles begin
    Vec2 Area{}; // size of the box in which particles appear, centred on the object
    Range Life = 1;
    Range Speed = 1;
    float Direction = 90; // up
    float Spread = 360;   // full angle of the cone into which particles fly
    Range Size = 0.2f;    // height; the width follows from the picture
    Range Rotation = 0;
    Range Spin = 0;                      // degrees per second
    std::vector<std::string> Pictures{}; // resource paths, one picked at random; if empty, a plain square
    std::shared_ptr<const Mesh> Shape{}; // drawn instead of a picture; a particle's size is its scale
    std::vector<Color> Colors{WHITE};    // one picked at random

    // How particles change
    Vec2 Pull{};            // acceleration by gravity, buoyancy or wind
    float Drag = 0;         // after a step of t seconds, the speed is v / (1 + t · Drag)
    Curve SizeOverLife = 1; // multiplies the size, over the life of a particle from 0 to 1
    Curve AlphaOverLife = 1;
    std::optional<Color> TurnsInto{}; // the colour of a particle at the end of its life

    bool Additive = false;    // adds light instead of covering what lies behind
    bool FacesWay = false;    // turns the picture's right side in the direction of flight, as for drops and sparks
    bool StaysBehind = false; // particles don't follow when the object moves, as for trails
};

}
