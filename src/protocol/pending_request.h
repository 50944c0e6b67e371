// Remembers a request to the server, so that the client doesn't repeat it before the reply arrives, for example after a
// double tap. By the time the second request reaches the server, it may mean something else.
#pragma once

#include "engine/clock.h"

namespace tidewake {

// Seconds after which the server disconnects a silent client. Clients normally send ten messages per second. A request
// that hasn't arrived by then never will.
constexpr double LONGEST_SILENCE = 30;

class PendingRequest {
public:
    // Seconds after which an unanswered request may be sent again. Use PATIENCE_WITH_MONEY for a request that costs
    // something. After that time, the first request can't reach the server any more, so the player won't pay twice.
    static constexpr double PATIENCE = 10, PATIENCE_WITH_MONEY = LONGEST_SILENCE + 1;

    // Call after sending a request. isUnanswered must return true until the reply to this request has arrived, even if
    // older messages from the server arrive first.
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
