#include "engine/random.h"

#include <random>

namespace tidewake {

// SplitMix64, which is fast and works well with any seed.
uint32_t Random::Next() {
    uint64_t z = _state += 0x9E3779B97F4A7C15;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
    return uint32_t((z ^ (z >> 31)) >> 32);
}

int Random::Int(int low, int high) {
    if (high <= low) return low;
    uint64_t range = uint64_t(int64_t(high) - low);
    return int(low + int64_t(Next() * range >> 32));
}

float Random::Float(float low, float high) { return float(low + (double(high) - low) * (Next() / 4294967295.0)); }

Random& Random::Global() {
    static Random random = [] {
        std::random_device device;
        return Random(uint64_t(device()) << 32 | device());
    }();
    return random;
}

}
