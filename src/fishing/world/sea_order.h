// The drawing order at sea, from far to near: the z position of each part, in world units.
#pragma once

namespace tidewake {

struct SeaOrder {
    static constexpr float Sky = 200; // sun, moon and clouds are right in front of it
    static constexpr float Lightning = 198;
    static constexpr float FarShore = 153;
    static constexpr float Shore = 150;
    static constexpr float SurfaceBehind = 149;
    static constexpr float Water = 148;
    static constexpr float Gulls = 145;
    static constexpr float FarReef = 143;
    static constexpr float LightBeams = 142;
    static constexpr float FarLife = 141;
    static constexpr float Reef = 140;
    static constexpr float Jellyfish = 139.5f;
    static constexpr float BeforeReefs = 139; // bubbles, and the reflection of the sun
    static constexpr float Floor = 110;       // plants are right behind it
    static constexpr float FarDune = 109;
    static constexpr float Dune = 108;
    static constexpr float FightLight = 106; // darkens only the scenery behind boats and fish
    static constexpr float Boats = 80;       // this player's boat; all others are behind it, each at its own z
    static constexpr float Rain = 20;
    static constexpr float FightFX = 10.9f;
    static constexpr float FightLine = 10.8f;
    static constexpr float Fish = 10;          // this player's hooked fish; all others are behind it, each at its own z
    static constexpr float SurfaceBefore = -1; // in front of boats and lines, so that they dip into the water
};

}
