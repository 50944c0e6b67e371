#include "hud/widgets/widget_timer.h"

#include "ui/orvel_canvas.h"
#include "ui/orvel_layout.h"

namespace tidewake {

WidgetTimer& WidgetTimer::Create(StyleRef style, const GameDateTime& clock) {
    auto& timer = OrvelUtil::Create<WidgetTimer>(style);
    timer._clock = &clock;
    timer._timerLabel = &timer.Add(OrvelLabel::Create(style, ""));
    return timer;
}

void WidgetTimer::SetTargetDate(DateTime date, std::string endText, std::string format) {
    if (format.empty()) format = "{0}";
    Start(_timer, UpdateCR(date, std::move(endText), std::move(format)));
}

Task WidgetTimer::UpdateCR(DateTime target, std::string endText, std::string format) {
    for (DateTime now; (now = _clock->UtcNow()) < target; co_await Seconds(0.25f)) {
        while (!Canvas()) co_await NextFrame(); // until the timer is on the screen
        if (LocalizationManager* texts = Canvas()->LocalizationManager())
            _timerLabel->SetText(format,
                                 {TimeUtil::FormatTime(*texts, float(target.SecondsSince(now)), _timeComponentCount)});
    }
    _timerLabel->SetText(endText);
}

}
