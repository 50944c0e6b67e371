// Limits how often each player or address may do something. After a fixed time, all counts start over.
#pragma once

#include "engine/clock.h"

namespace tidewake::server {

class AttemptLimiter {
public:
    AttemptLimiter(int times, double seconds) : _times(times), _seconds(seconds) {}

    bool Take(const std::string& who) { // false if the limit is reached
        if (Clock::Seconds() > _end) {
            _taken.clear();
            _end = Clock::Seconds() + _seconds;
        }
        int& taken = _taken[who];
        return taken < _times && ++taken;
    }
    void Renew(const std::string& who) { _taken.erase(who); }

private:
    int _times;
    double _seconds, _end = 0;
    std::unordered_map<std::string, int> _taken;
};

}
