// Splits web addresses into their parts, and encodes text for use in them.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// The parts of "scheme://host:port/target". The default port is 80 or 443. Parse returns nothing if the text is no such
// address.
struct Url {
    std::string Scheme, Host, Port, Target;
    static std::optional<Url> Parse(std::string_view text);
    bool IsSecure() const { return Scheme == "https" || Scheme == "wss"; }
};

// Writes every byte except letters, digits and -_.~ as %XX, for ids inside a path.
std::string PercentEncode(std::string_view text);
std::string PercentDecode(std::string_view text); // leaves everything except %XX unchanged

}
