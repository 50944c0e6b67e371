// The one place that asks the system for the time. A test can make all of it run faster, the local server's too.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// Dates are counted in steps of 100 ns since 0001-01-01 UTC.
constexpr int64_t TICKS_PER_SECOND = 10'000'000;
constexpr int64_t TICKS_AT_1970 = 621'355'968'000'000'000;
constexpr int64_t A_NOON = TICKS_AT_1970 + (24'000 * 24 + 12) * 3600 * TICKS_PER_SECOND; // of a day like others

class Clock {
public:
    static double Seconds(); // since the program started; stands still while the device sleeps, never jumps
    // That this thread has worked so far: what a slow disk or a busy machine makes it wait does not count.
    static double WorkSeconds();
    static int64_t UtcTicks(); // the date, in ticks since 0001-01-01; goes on while the device sleeps
    // Somebody may put the device's date right while the program runs: takes it over, and answers by how many seconds
    // it was wrong. Who waits for a date has to begin anew.
    static double CorrectUtc();
    static int LocalOffset();      // seconds that the device's time zone is ahead of UTC now
    static void SetRate(double r); // 1 to 4 times real time, from now on, and no longer held; before threads read it
    static double Rate();          // sleeps and time-outs of real waits divide by it

    // A test can hold the clock at a date, and at a whole second, so that the same follows each time, whatever the
    // hour. Then it moves only when the test turns it, for all that this program runs, and what would have a thread of
    // its own waits to be run by the test.
    static void Hold(int64_t utc = A_NOON);
    static void Turn(double seconds);
    static bool IsHeld();
};

}
