// Addresses of the net: their parts, and what may stand in them.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// The parts of "scheme://host:port/target"; the port by default 80 or 443. None when it is no such address.
struct Url {
    std::string Scheme, Host, Port, Target;
    static std::optional<Url> Parse(std::string_view text);
    bool IsSecure() const { return Scheme == "https" || Scheme == "wss"; }
};

// Every byte but letters, digits and -_.~ as %XX: for ids inside a path.
std::string PercentEncode(std::string_view text);
std::string PercentDecode(std::string_view text); // what is no %XX stays as it is

}
