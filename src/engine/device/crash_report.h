// If the program crashes, writes a file with the program's version, the player's id and the call stack. When the game
// starts again, it sends this file to the server. Signals that already have a handler, such as a sanitizer's, are left
// alone.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct CrashReport {
    static void Watch(const std::string& version); // reports crashes from now on
    static void SetUserID(const std::string& uid);
    static std::string Path(); // path of the latest report; the file exists only after a crash
};

}
