#include "benchmarks/bench.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <sys/wait.h>
#include <unistd.h>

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
    std::erase_if(benches, [&](const Bench& bench) { return !std::string_view(bench.Name).starts_with(wanted); });
    if (benches.empty()) std::fprintf(stderr, "No benchmark's name begins with \"%s\".\n", std::string(wanted).c_str());
    // Each group of benchmarks runs in its own process, since some replace the clock or the graphics calls.
    auto group = [](const Bench& bench) { return std::string(bench.Name, std::strcspn(bench.Name, "/")); };
    bool good = !benches.empty();
    for (size_t first = 0, end = 0; first < benches.size(); first = end) {
        while (end < benches.size() && group(benches[end]) == group(benches[first])) ++end;
        if (fork()) {
            int status = 0;
            good &= wait(&status) > 0 && !status;
            continue;
        }
        for (size_t i = first; i < end; ++i) {
            std::printf("%s %.4g %s\n", benches[i].Name, benches[i].Measure(), benches[i].Unit);
            std::fflush(stdout);
        }
        std::exit(0);
    }
    return good ? 0 : 1;
}
