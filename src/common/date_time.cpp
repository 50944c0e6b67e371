#include "common/date_time.h"

#include <chrono>

namespace tidewake {

namespace {
constexpr int64_t DAY = 86400 * TICKS_PER_SECOND;
constexpr int64_t DAYS_TO_1970 = TICKS_AT_1970 / DAY;
}

DateTime DateTime::FromDate(int year, int month, int day, int hour, int minute, int second) {
    std::chrono::sys_days days = std::chrono::year(year) / month / day;
    int64_t seconds = (days.time_since_epoch().count() + DAYS_TO_1970) * 86400 + hour * 3600 + minute * 60 + second;
    return {seconds * TICKS_PER_SECOND};
}

DateTime::Fields DateTime::Split() const {
    std::chrono::year_month_day date{std::chrono::sys_days{std::chrono::days{Ticks / DAY - DAYS_TO_1970}}};
    auto seconds = int(Ticks % DAY / TICKS_PER_SECOND);
    return {int(date.year()), int(unsigned(date.month())), int(unsigned(date.day())),
            seconds / 3600,   seconds / 60 % 60,           seconds % 60};
}

}
