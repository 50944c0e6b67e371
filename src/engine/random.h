// Random numbers whose sequence depends only on the seed, not on the machine or the standard library.
#pragma once

#include "engine/standard.h"

namespace tidewake {

class Random {
public:
    explicit Random(uint64_t seed) : _state(seed) {}

    uint32_t Next();                    // any 32-bit number
    int Int(int low, int high);         // low to high - 1; low when the range is empty
    float Float(float low, float high); // both ends included

    static Random& Global(); // seeded at random; a test may assign a generator with a fixed seed

private:
    uint64_t _state;
};

}
