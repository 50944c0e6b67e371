// Random numbers that are the same in each run, so that a failure can be repeated. TIDEWAKE_SEED=2 gives others.
#pragma once

#include "engine/random.h"

#include <cstdlib>

namespace tidewake {

inline Random SeededRandom() {
    const char* seed = std::getenv("TIDEWAKE_SEED");
    return Random(seed ? std::strtoull(seed, nullptr, 10) : 1);
}

}
