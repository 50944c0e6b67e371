// What was asked of the server and is not answered yet is not asked again: the same button may mean something else by
// the time the second question arrives.
#pragma once

#include "engine/clock.h"

namespace tidewake {

class Question {
public:
    // It counts as unanswered while what it is about is as it was; news from before the answer do not change that.
    void Ask(std::function<bool()> isUnanswered) {
        constexpr double PATIENCE = 10; // seconds: it may have been refused, and a line rarely stands still for longer
        _isUnanswered = std::move(isUnanswered);
        _end = Clock::Seconds() + PATIENCE;
    }
    bool IsOpen() const { return Clock::Seconds() < _end && _isUnanswered(); }

private:
    std::function<bool()> _isUnanswered;
    double _end = 0;
};

}
