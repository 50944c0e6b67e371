// Raises an event when the screen size changes, because the device was turned or the window resized.
#pragma once

#include "app/shell/system_events.h"
#include "engine/component.h"
#include "engine/render/screen.h"

namespace tidewake {

class ScreenSizeMonitor : public Component {
public:
    ScreenSizeMonitor& Setup(SystemEvents& events) {
        Start(MonitorCR(events));
        return *this;
    }

private:
    Task MonitorCR(SystemEvents& events) {
        constexpr float MONITOR_TICK_SEC = 0.2f;
        for (int width = Screen::Width, height = Screen::Height;;) {
            co_await RealSeconds(MONITOR_TICK_SEC);
            if (width == Screen::Width && height == Screen::Height) continue;
            width = Screen::Width;
            height = Screen::Height;
            events.ScreenSizeChangedEvent.Raise();
        }
    }
};

}
