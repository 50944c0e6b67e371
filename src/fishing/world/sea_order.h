// What covers what at sea, from far to near: the z of each part, in world units.
#pragma once

namespace tidewake {

struct SeaOrder {
    static constexpr float Sky = 200; // right before it sun and moon, then the clouds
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
    static constexpr float BeforeReefs = 139; // bubbles, and the path of light below the sun
    static constexpr float Floor = 110;       // right behind it what grows there
    static constexpr float FarDune = 109;
    static constexpr float Dune = 108;
    static constexpr float Boats = 80; // the own one; each other has a place of its own behind it
    static constexpr float Rain = 20;
    static constexpr float Fish = 10;          // the one on the own line; the others as with boats
    static constexpr float SurfaceBefore = -1; // so that hulls and lines dip in
};

}
