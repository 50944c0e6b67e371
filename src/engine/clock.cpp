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

int64_t SystemUtc() {
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, TICKS_PER_SECOND>>;
    return TICKS_AT_1970 +
           std::chrono::duration_cast<Ticks>(std::chrono::system_clock::now().time_since_epoch()).count();
}

// A point from which the time is calculated: what Seconds() and UtcTicks() returned then, and what the system's clocks
// showed. The time that has passed since then is multiplied by Rate.
struct Origins {
    double Awake = SystemSeconds(CLOCK_MONOTONIC), Always = SystemSeconds(CLOCK_BOOTTIME);
    double Seconds = 0.001; // not 0, which some callers use for "never"
    int64_t Utc = SystemUtc();
    double Rate = 1;
};

Origins& Now() {
    static Origins origins;
    return origins;
}

std::atomic<bool> isHeld = false;
std::atomic<double> turned = 0;     // seconds that Turn has added while the clock is held
std::atomic<int64_t> corrected = 0; // ticks that CorrectUtc has added to the date

double Passed(clockid_t clock, double since) {
    return isHeld ? turned.load() : (SystemSeconds(clock) - since) * Now().Rate;
}

}

double Clock::Seconds() { return Now().Seconds + Passed(CLOCK_MONOTONIC, Now().Awake); }

// While a test holds the clock, only the time that the test adds with Turn counts as work.
double Clock::WorkSeconds() { return isHeld ? Seconds() : SystemSeconds(CLOCK_THREAD_CPUTIME_ID); }

int64_t Clock::UtcTicks() {
    return Now().Utc + corrected + int64_t(Passed(CLOCK_BOOTTIME, Now().Always) * TICKS_PER_SECOND);
}

double Clock::CorrectUtc() {
    if (IsHeld() || Rate() != 1) return 0; // in a test, the date differs from the device's on purpose
    int64_t wrong = SystemUtc() - UtcTicks();
    corrected += wrong;
    return double(wrong) / TICKS_PER_SECOND;
}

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
    corrected = 0;
    Now() = next;
}

double Clock::Rate() { return Now().Rate; }

void Clock::Hold(int64_t utc) {
    Now() = {.Seconds = std::ceil(Seconds()), .Utc = utc};
    turned = 0;
    corrected = 0;
    isHeld = true;
}

void Clock::Turn(double seconds) { turned = turned + seconds; }
bool Clock::IsHeld() { return isHeld; }

}
