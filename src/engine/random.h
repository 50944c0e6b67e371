// Random numbers with a sequence of our own, the same on every machine and in every build.
#pragma once

#include "engine/standard.h"

namespace tidewake {

class Random {
public:
    explicit Random(uint64_t seed) : _state(seed) {}

    uint32_t Next();                    // all 32 bits
    int Int(int low, int high);         // low to high - 1; low when the range is empty
    float Float(float low, float high); // both ends included

    static Random& Global(); // seeded from the system at start; a test may assign to it

private:
    uint64_t _state;
};

}
