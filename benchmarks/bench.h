// Each benchmark prints one line with its name, value and unit. Benchmarks register themselves. ./bench NAME runs the
// benchmarks whose names begin with NAME.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct Bench {
    Bench(const char* name, const char* unit, double (*measure)());

    const char* Name; // such as "engine/frame-ms"
    const char* Unit;
    double (*Measure)();
};

// Returns how many seconds one call takes, in the best of several rounds. Each round has enough calls for a precise
// result.
double SecondsOf(const std::function<void()>& call);

}
