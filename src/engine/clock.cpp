#include "engine/clock.h"

#include <chrono>
#include <ctime>

namespace tidewake {

namespace {

using Steady = std::chrono::steady_clock;

// Both clocks are an origin plus the steady time since then, times the rate.
struct Origins {
    Steady::time_point At = Steady::now();
    double Seconds = 0.001; // never 0: some callers keep 0 for "never"
    int64_t Utc =
        TICKS_AT_1970 + std::chrono::duration_cast<std::chrono::duration<int64_t, std::ratio<1, TICKS_PER_SECOND>>>(
                            std::chrono::system_clock::now().time_since_epoch())
                            .count();
    double Rate = 1;
};

Origins& Now() {
    static Origins origins;
    return origins;
}

double Passed(const Origins& origins) {
    return std::chrono::duration<double>(Steady::now() - origins.At).count() * origins.Rate;
}

}

double Clock::Seconds() {
    const Origins& origins = Now();
    return origins.Seconds + Passed(origins);
}

int64_t Clock::UtcTicks() {
    const Origins& origins = Now();
    return origins.Utc + int64_t(Passed(origins) * TICKS_PER_SECOND);
}

int Clock::LocalOffset() {
    time_t seconds = (UtcTicks() - TICKS_AT_1970) / TICKS_PER_SECOND;
    tm local{};
    localtime_r(&seconds, &local);
    return int(local.tm_gmtoff);
}

void Clock::SetRate(double rate) {
    Origins next{.Seconds = Seconds(), .Utc = UtcTicks(), .Rate = std::clamp(rate, 1.0, 4.0)};
    Now() = next;
}

double Clock::Rate() { return Now().Rate; }

}
