// Notices that the desktop's own notification service shows, outside the window.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct DesktopNotices {
    // The service's number for the notice. None, after one line in the log, where no service answers.
    static std::optional<uint32_t> Show(const std::string& title, const std::string& text);
    static void TakeBack(uint32_t notice);
};

}
