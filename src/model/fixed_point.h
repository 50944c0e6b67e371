// Converts positions to 16 bits and angles to 8 bits, as messages contain them.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct NetworkMessageUtil {
    static constexpr float WIDTH = 256; // width of the largest world whose positions fit into a message, in world units

    // World coordinates in steps of 1/256. Values outside -128 to 128 wrap around.
    static int16_t PosToNet(float x) { return int16_t(uint32_t(Whole(x * 256))); }
    static constexpr float NetToPos(int16_t x) { return float(x) / 256; }

    // Degrees, in steps of 1/256 of a turn
    static uint8_t RotToNet(float r) { return uint8_t(uint32_t(Whole(r / 360 * 256))); }
    static constexpr float NetToRot(uint8_t r) { return float(r) / 256 * 360; }

private:
    // The physics may produce any value. NaN and infinity count as 0, and numbers that are too large are clamped.
    static int32_t Whole(float x) {
        if (!std::isfinite(x)) return 0;
        return int32_t(std::clamp(double(x), -2147483648.0, 2147483647.0));
    }
};

}
