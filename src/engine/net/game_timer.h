// Timers of the network library that run on the game's clock. Include this file only where necessary, since it includes
// that library.
#pragma once

#include "engine/clock.h"

#include <boost/asio/basic_waitable_timer.hpp>
#include <chrono>

namespace tidewake {

struct GameClock {
    using duration = std::chrono::nanoseconds;
    using rep = duration::rep;
    using period = duration::period;
    using time_point = std::chrono::time_point<GameClock>;
    static constexpr bool is_steady = true;

    static constexpr duration Length(double seconds) { return duration(int64_t(seconds * 1e9)); }
    static time_point now() { return time_point(Length(Clock::Seconds())); }

    // Returns how long the library may sleep before it checks this clock again: 0 while a test has stopped the clock,
    // see Clock::Hold.
    static duration to_wait_duration(duration left) {
        return Clock::IsHeld() ? duration() : Length(double(left.count()) * 1e-9 / Clock::Rate());
    }
    static duration to_wait_duration(time_point end) { return to_wait_duration(end - now()); }
};

using GameTimer = boost::asio::basic_waitable_timer<GameClock, GameClock>;

}
