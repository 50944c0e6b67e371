// Secrets that outlive the program, such as logins: encrypted at rest, in files that only this user can read. The key
// to them is drawn at random when it is first needed.
#pragma once

#include "engine/standard.h"

namespace tidewake {

class SecureStorage {
public:
    static std::string Get(std::string_view name); // empty when there is none, or when it was tampered with
    static bool Set(std::string_view name,
                    std::string_view text); // false, with the reason in the log, when it cannot be kept
    static void Delete(std::string_view name);
};

}
