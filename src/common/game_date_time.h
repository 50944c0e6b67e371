// The server's clock, as this device sees it.
#pragma once

#include "common/date_time.h"

namespace tidewake {

class GameDateTime {
public:
    explicit GameDateTime(int64_t timeOffset = 0) : _timeOffset(timeOffset) {}

    DateTime UtcNow() const { return {DateTime::UtcNow().Ticks + _timeOffset}; }
    // What the device's own clock will say then, which may be wrong
    DateTime OnDevice(DateTime date) const { return {date.Ticks - _timeOffset}; }
    // Whether something that rests so many seconds at most does so until then. A later end is from a clock that was
    // wrong.
    bool IsResting(DateTime end, double longest) const {
        double left = end.SecondsSince(UtcNow());
        return left > 0 && left <= longest;
    }
    void UpdateOffset(int64_t timeOffset) { _timeOffset = timeOffset; }

private:
    int64_t _timeOffset; // of the server from this device, in ticks of 100 ns
};

}
