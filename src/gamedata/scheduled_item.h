// A period of time on the server's clock.
#pragma once

#include "common/date_time.h"

namespace tidewake {

struct ScheduledItem {
    DateTime StartDate, EndDate;

    bool IsStarted(DateTime now) const { return now >= StartDate; }
    bool IsFinished(DateTime now) const { return now >= EndDate; }
    bool IsActive(DateTime now) const { return IsStarted(now) && !IsFinished(now); }
};

}
