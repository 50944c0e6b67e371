// A loopback address that only this process uses. Tests run side by side, and some ports are fixed: clients look for a
// local backend only on port 8080.
#pragma once

#include "engine/standard.h"

#include <cstdlib>
#include <unistd.h>

namespace tidewake {

inline std::string OwnAddress() {
    // If a test has started this process, use the test's address.
    if (const char* parents = std::getenv("TIDEWAKE_OWN_ADDRESS")) return parents;
    const char* run = std::getenv("TIDEWAKE_ADDRESS");
    std::string address = run ? run : "127.0.0.1";
    return address.substr(0, address.find('.', 4)) + "." + std::to_string(1 + getpid() / 250 % 250) + "." +
           std::to_string(1 + getpid() % 250);
}

// More addresses of this process, for a server and the proxies in front of it. Clients always connect to OwnAddress().
// "place" is the second number of the address. Pass a number above 250, because build folders use the others.
inline std::string AddressBehind(int place) {
    return "127." + std::to_string(place) + OwnAddress().substr(OwnAddress().find('.', 4));
}

}
