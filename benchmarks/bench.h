// Benchmarks print one figure a line: "name value unit". Each registers itself; ./bench NAME runs those whose name
// begins so.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct Bench {
    Bench(const char* name, const char* unit, double (*measure)());

    const char* Name; // "engine/frame-ms"
    const char* Unit;
    double (*Measure)();
};

// Seconds of one call: the best of several rounds, each long enough to trust the clock.
double SecondsOf(const std::function<void()>& call);

}
