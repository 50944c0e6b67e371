// A loopback address for this process alone. Tests run side by side, and some ports cannot be chosen: clients look for
// a local backend at 8080 only.
#pragma once

#include "engine/standard.h"

#include <cstdlib>
#include <unistd.h>

namespace tidewake {

inline std::string OwnAddress() {
    if (const char* parents = std::getenv("TIDEWAKE_OWN_ADDRESS")) return parents; // of a test that started this one
    const char* run = std::getenv("TIDEWAKE_ADDRESS");
    std::string address = run ? run : "127.0.0.1";
    return address.substr(0, address.find('.', 4)) + "." + std::to_string(1 + getpid() / 250 % 250) + "." +
           std::to_string(1 + getpid() % 250);
}

// Others of this process, for what lies between its clients, which call OwnAddress(), and its server. Builds take
// up to 250.
inline std::string AddressBehind(int place) {
    return "127." + std::to_string(place) + OwnAddress().substr(OwnAddress().find('.', 4));
}

}
