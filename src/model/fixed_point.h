// Positions and angles in 16 and 8 bits, as messages carry them.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct NetworkMessageUtil {
    static constexpr float WIDTH = 256; // of all that positions reach; nothing in a room is larger

    // World coordinates in steps of 1/256. Beyond -128 to 128 they wrap.
    static int16_t PosToNet(float x) { return int16_t(uint32_t(Whole(x * 256))); }
    static constexpr float NetToPos(int16_t x) { return float(x) / 256; }

    // Degrees in 1/256 of a turn
    static uint8_t RotToNet(float r) { return uint8_t(uint32_t(Whole(r / 360 * 256))); }
    static constexpr float NetToRot(uint8_t r) { return float(r) / 256 * 360; }

private:
    // Physics may hand in anything: what is no number counts as 0, what is too large as the largest.
    static int32_t Whole(float x) {
        if (!std::isfinite(x)) return 0;
        return int32_t(std::clamp(double(x), -2147483648.0, 2147483647.0));
    }
};

}
