// The server's time, derived from this device's clock.
#pragma once

#include "common/date_time.h"

namespace tidewake {

class GameDateTime {
public:
    explicit GameDateTime(int64_t timeOffset = 0) : _timeOffset(timeOffset) {}

    DateTime UtcNow() const { return {DateTime::UtcNow().Ticks + _timeOffset}; }
    // Returns what this device's clock shows at the given server time. The device's clock may be wrong.
    DateTime OnDevice(DateTime date) const { return {date.Ticks - _timeOffset}; }
    // True if a cooldown that ends at this time is still running. If the end is further away than the longest possible
    // cooldown, it was computed with a wrong clock, and the cooldown counts as over.
    bool IsResting(DateTime end, double longest) const {
        double left = end.SecondsSince(UtcNow());
        return left > 0 && left <= longest;
    }
    void UpdateOffset(int64_t timeOffset) { _timeOffset = timeOffset; }

private:
    int64_t _timeOffset; // server time minus device time, in ticks of 100 ns
};

}
