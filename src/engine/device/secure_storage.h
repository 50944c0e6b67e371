// Saves secrets, such as logins, in encrypted files that only this user can read. The encryption key is generated at
// random when it is first needed.
// A secret that can't be written, as when the disk is full, stays in memory, and Preferences::Commit tries again.
#pragma once

#include "engine/standard.h"

namespace tidewake {

class SecureStorage {
public:
    static std::string Get(std::string_view name); // empty if there is none, or if its file was tampered with
    static void Set(std::string_view name, std::string_view text);
    static void Delete(std::string_view name);
    static bool Commit(); // false, with the reason in the log, if something can't be written
};

}
