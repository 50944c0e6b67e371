#include "engine/clock.h"

#include <atomic>
#include <chrono>
#include <ctime>

namespace tidewake {

namespace {

double SystemSeconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// Both clocks are an origin plus the time since then, times the rate.
struct Origins {
    double Awake = SystemSeconds(CLOCK_MONOTONIC), Always = SystemSeconds(CLOCK_BOOTTIME);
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

std::atomic<bool> isHeld = false;
std::atomic<double> turned = 0; // since it is held

double Passed(clockid_t clock, double since) {
    return isHeld ? turned.load() : (SystemSeconds(clock) - since) * Now().Rate;
}

}

double Clock::Seconds() { return Now().Seconds + Passed(CLOCK_MONOTONIC, Now().Awake); }

int64_t Clock::UtcTicks() { return Now().Utc + int64_t(Passed(CLOCK_BOOTTIME, Now().Always) * TICKS_PER_SECOND); }

int Clock::LocalOffset() {
    time_t seconds = (UtcTicks() - TICKS_AT_1970) / TICKS_PER_SECOND;
    tm local{};
    localtime_r(&seconds, &local);
    return int(local.tm_gmtoff);
}

void Clock::SetRate(double rate) {
    Origins next{.Seconds = Seconds(), .Rate = std::clamp(rate, 1.0, 4.0)};
    isHeld = false;
    turned = 0;
    Now() = next;
}

double Clock::Rate() { return Now().Rate; }

void Clock::Hold(int64_t utc) {
    Now() = {.Seconds = std::ceil(Seconds()), .Utc = utc};
    turned = 0;
    isHeld = true;
}

void Clock::Turn(double seconds) { turned = turned + seconds; }
bool Clock::IsHeld() { return isHeld; }

}
