// Notifications that the desktop shows, outside the game's window.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct DesktopNotices {
    // Returns an id for TakeBack, which removes the notice. If no notification service replies, returns nothing and
    // logs that once.
    static std::optional<uint32_t> Show(const std::string& title, const std::string& text);
    static void TakeBack(uint32_t notice);
};

}
