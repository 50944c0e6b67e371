// A point in time, counted in steps of 100 ns since 0001-01-01. Min() also stands for "never" or "unknown".
#pragma once

#include "engine/clock.h"

#include <compare>

namespace tidewake {

struct DateTime {
    static constexpr int64_t LATEST = 3'155'378'975'999'999'999; // the end of the year 9999

    int64_t Ticks = 0;

    static constexpr DateTime Min() { return {0}; }
    static constexpr DateTime Max() { return {LATEST}; }
    static DateTime UtcNow() { return {Clock::UtcTicks()}; }
    static constexpr DateTime FromUnixSeconds(int64_t seconds) {
        return DateTime{TICKS_AT_1970}.AddSeconds(double(seconds));
    }
    static DateTime FromDate(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

    constexpr int64_t UnixSeconds() const { return (Ticks - TICKS_AT_1970) / TICKS_PER_SECOND; }
    constexpr double SecondsSince(DateTime earlier) const { return double(Ticks - earlier.Ticks) / TICKS_PER_SECOND; }
    constexpr DateTime AddSeconds(double seconds) const { // the result is clamped to Min() and Max()
        double ticks = double(Ticks) + seconds * TICKS_PER_SECOND;
        if (!(ticks > 0)) return Min();
        return ticks >= double(LATEST) ? Max() : DateTime{Ticks + int64_t(seconds * TICKS_PER_SECOND)};
    }
    DateTime Date() const { return {Ticks - Ticks % (86400 * TICKS_PER_SECOND)}; } // 00:00 on the same day

    struct Fields {
        int Year, Month, Day, Hour, Minute, Second;
    };
    Fields Split() const;

    constexpr auto operator<=>(const DateTime&) const = default;
};

}
