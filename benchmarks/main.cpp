#include "benchmarks/bench.h"

#include <chrono>
#include <cstdio>

namespace tidewake {

static std::vector<Bench>& All() {
    static std::vector<Bench> benches;
    return benches;
}

Bench::Bench(const char* name, const char* unit, double (*measure)()) : Name(name), Unit(unit), Measure(measure) {
    All().push_back(*this);
}

double SecondsOf(const std::function<void()>& call) {
    using Clock = std::chrono::steady_clock;
    auto time = [&](int calls) {
        auto start = Clock::now();
        for (int i = 0; i < calls; ++i) call();
        return std::chrono::duration<double>(Clock::now() - start).count();
    };
    int calls = 1;
    while (time(calls) < 0.05) calls *= 2;
    double best = INFINITY;
    for (int round = 0; round < 5; ++round) best = std::min(best, time(calls) / calls);
    return best;
}

}

int main(int count, char** arguments) {
    using namespace tidewake;
    std::string_view wanted = count > 1 ? arguments[1] : "";
    auto& benches = All();
    std::sort(benches.begin(), benches.end(), [](auto& a, auto& b) { return std::string_view(a.Name) < b.Name; });
    int ran = 0;
    for (const Bench& bench : benches)
        if (std::string_view(bench.Name).starts_with(wanted)) {
            std::printf("%s %.4g %s\n", bench.Name, bench.Measure(), bench.Unit);
            std::fflush(stdout);
            ++ran;
        }
    if (!ran) std::fprintf(stderr, "No benchmark's name begins with \"%s\".\n", std::string(wanted).c_str());
    return ran ? 0 : 1;
}
