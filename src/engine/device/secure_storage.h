// Secrets that outlive the program, such as logins: encrypted at rest, in files that only this user can read. The key
// to them is drawn at random when it is first needed.
// What a full disk does not take is remembered, and Preferences::Commit tries it again.
#pragma once

#include "engine/standard.h"

namespace tidewake {

class SecureStorage {
public:
    static std::string Get(std::string_view name); // empty when there is none, or when it was tampered with
    static void Set(std::string_view name, std::string_view text);
    static void Delete(std::string_view name);
    static bool Commit(); // false, with the reason in the log, as long as something cannot be kept
};

}
