// How the parts of a rig move, as data:
//
//     {.Name = "cast", .Length = 0.5f, .Next = "normal",
//      .Tracks = {{"Torso/Arm", Channel::Rotation, {{0, -72}, {0.15f, -150}, {0.3f, -20}, {0.5f, -72}}},
//                 {"Head/HappyFace", Channel::Shown, 1}}}
#pragma once

#include "engine/motion/curve.h"

namespace tidewake {

enum class Channel : uint8_t {
    X, // added to where the part rests, as are the next two
    Y,
    Rotation, // degrees
    ScaleX,   // times the part's own
    ScaleY,
    Shown, // above a half the part is there: of several pictures at one place, show one
};

struct AnimationTrack {
    std::string Part; // path below the rig; empty for the rig itself
    Channel Moves;
    Curve Values; // over the seconds of the clip
};

struct AnimationClip {
    std::string Name;
    float Length = 1; // seconds
    bool Loop = false;
    std::string Next{}; // plays after a clip that does not loop; without it the last pose stays
    float Blend = 0.1f; // seconds from the pose before
    std::vector<AnimationTrack> Tracks{};
};

using AnimationClips = std::vector<AnimationClip>;

}
