// Each benchmark prints one line with its name, value and unit. Benchmarks register themselves. ./bench NAME runs those
// whose names begin with NAME.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct Bench {
    Bench(const char* name, const char* unit, double (*measure)());

    const char* Name; // such as "engine/frame-ms"
    const char* Unit;
    double (*Measure)();
};

// Returns the seconds that one call takes in the best of several rounds. Each round is long enough for the clock.
double SecondsOf(const std::function<void()>& call);

}
