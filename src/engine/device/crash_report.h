// When a fault ends the program, a file tells where and for whom, so that the next start can send it. Where somebody
// else listens for faults already, such as a sanitizer, they stay his.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct CrashReport {
    static void Watch(const std::string& version); // from now on
    static void SetUserID(const std::string& uid);
    static std::string Path(); // where the latest one waits, if any
};

}
