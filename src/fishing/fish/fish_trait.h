// How a species moves while it pulls on this player's line, so that players can tell species apart.
#pragma once

#include "engine/vector.h"

namespace tidewake {

struct FXTemplate;
struct FishConfig;
struct SpecialFXBank;

struct FishTrait {
    float Swing = 1;                              // multiplies the angle by which the fish swings from side to side
    float Period = 0.3f;                          // seconds per swing
    Vec2 Swell{};                                 // how much longer and higher the fish gets, as a share of its size
    Vec2 Beat{};                                  // the same, but growing and shrinking twice per swing
    float Fins = 1;                               // multiplies the angle by which fins, claws or flippers turn
    float Roll = 0;                               // seconds in which the fish rolls over once, or 0
    FXTemplate SpecialFXBank::* Effect = nullptr; // played when the fish starts to pull

    static const FishTrait& Of(const FishConfig& fish);
};

}
