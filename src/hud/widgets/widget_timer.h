// Counts down to a date, and then shows another text.
#pragma once

#include "common/game_date_time.h"
#include "ui/orvel_label.h"

namespace tidewake {

class WidgetTimer : public OrvelWidget {
public:
    static WidgetTimer& Create(StyleRef style, const GameDateTime& clock);
    void SetTargetDate(DateTime date, std::string endText, std::string format = "{0}");
    void SetTimeComponentCount(int count) { _timeComponentCount = count; } // 2 for "2d 5h"

private:
    Task UpdateCR(DateTime target, std::string endText, std::string format);

    const GameDateTime* _clock = nullptr; // the server's time
    OrvelLabel* _timerLabel = nullptr;
    int _timeComponentCount = 1;
    TaskHandle _timer;
};

}
