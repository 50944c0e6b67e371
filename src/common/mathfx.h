// Interpolation between two values, and conversion of colours from and to text.
#pragma once

#include "engine/vector.h"

namespace tidewake {

struct Mathfx {
    static float Hermite(float start, float end, float value) { // slow at both ends
        return tidewake::Lerp(start, end, std::clamp(value * value * (3 - 2 * value), 0.f, 1.f));
    }
    static float Berp(float start, float end, float value); // overshoots, then settles
    static float Lerp(float start, float end, float value) { return (1 - value) * start + value * end; }
    static float LogValue01(float from, float to, float value01); // fast at first
};

struct ColorUtil {
    static Color Parse(std::string_view c);  // #rrggbb or #rrggbbaa; otherwise logs an error and returns black
    static std::string ParseToHexa(Color c); // #RRGGBB
};

struct Constants {
    static constexpr Vec3 OutOfWorldVector{-1000, -1000, -1000};
};

}
