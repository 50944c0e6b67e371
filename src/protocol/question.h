// What was asked of the server and is not answered yet is not asked again: the same button may mean something else by
// the time the second question arrives.
#pragma once

#include "engine/clock.h"

namespace tidewake {

// Seconds after which the server counts a client as gone that usually speaks ten times a second: what it has not heard
// until then, it never will.
constexpr double LONGEST_SILENCE = 30;

class Question {
public:
    // Seconds until it may have been refused. What costs something waits until a line that stands still is given up:
    // both questions would arrive, and both be paid for.
    static constexpr double PATIENCE = 10, PATIENCE_WITH_MONEY = LONGEST_SILENCE + 1;

    // It counts as unanswered while what it is about is as it was; news from before the answer do not change that.
    void Ask(std::function<bool()> isUnanswered, double patience = PATIENCE) {
        _isUnanswered = std::move(isUnanswered);
        _end = Clock::Seconds() + patience;
    }
    bool IsOpen() const { return Clock::Seconds() < _end && _isUnanswered(); }

private:
    std::function<bool()> _isUnanswered;
    double _end = 0;
};

}
