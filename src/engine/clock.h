// The clock that the game and the servers use, so that a test can speed up or stop their time.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// Dates are counted in ticks of 100 ns since 0001-01-01 UTC.
constexpr int64_t TICKS_PER_SECOND = 10'000'000;
constexpr int64_t TICKS_AT_1970 = 621'355'968'000'000'000;
constexpr int64_t A_NOON = TICKS_AT_1970 + (24'000 * 24 + 12) * 3600 * TICKS_PER_SECOND; // a fixed date for tests

class Clock {
public:
    static double Seconds(); // since the program started; stands still while the device sleeps, never jumps
    // Processor time that this thread has used. Waiting for a slow disk or a busy machine doesn't count.
    static double WorkSeconds();
    static int64_t UtcTicks(); // the date, in ticks since 0001-01-01; continues while the device sleeps
    // Corrects the date if the device's date was changed while the program runs. Returns how many seconds were added.
    // After a large correction, code that waits for a date must start its wait again.
    static double CorrectUtc();
    static int LocalOffset();      // seconds by which local time is ahead of UTC now
    static void SetRate(double r); // 1 to 4 times real time; ends Hold. Call it before other threads read the clock
    static double Rate();          // divide real sleeps and timeouts by this

    // For tests: Hold sets the date, rounds Seconds() up to a whole number, and stops the clock, so that every run
    // gives the same results. From then on, only Turn moves the clock. Work that normally runs in the background, such
    // as networking, then runs only when the test calls it.
    static void Hold(int64_t utc = A_NOON);
    static void Turn(double seconds);
    static bool IsHeld();
};

}
