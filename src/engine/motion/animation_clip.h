// Describes how the parts of a rig move:
//
//     {.Name = "cast", .Length = 0.5f, .Next = "normal",
//      .Tracks = {{"Torso/Arm", Channel::Rotation, {{0, -72}, {0.15f, -150}, {0.3f, -20}, {0.5f, -72}}},
//                 {"Head/HappyFace", Channel::Shown, 1}}}
#pragma once

#include "engine/motion/curve.h"

namespace tidewake {

enum class Channel : uint8_t {
    X, // X, Y and Rotation are added to the part's rest position
    Y,
    Rotation, // degrees
    ScaleX,   // ScaleX and ScaleY multiply the part's own scale
    ScaleY,
    Shown, // visible if above 0.5; used to switch between pictures at the same place
};

struct AnimationTrack {
    std::string Part; // path below the rig; empty for the rig itself
    Channel Moves;
    Curve Values; // over time, in seconds since the clip began
};

struct AnimationClip {
    std::string Name;
    float Length = 1; // seconds
    bool Loop = false;
    std::string Next{}; // the clip that follows if this one doesn't loop; if empty, the last pose stays
    float Blend = 0.1f; // seconds to blend in from the previous pose
    std::vector<AnimationTrack> Tracks{};
};

using AnimationClips = std::vector<AnimationClip>;

}
