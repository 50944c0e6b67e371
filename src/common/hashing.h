// Digests, Base64, and cryptographically secure random data.
#pragma once

#include "engine/standard.h"

namespace tidewake {

class Hashing {
public:
    // Sets the key that signs game data, so that manipulated data is detected. Call this once when the program starts.
    static void SetKey(std::string key);
    static bool HasKey();
    static std::string ComputeHash(std::initializer_list<std::string_view> messages); // Base64 of the HMAC-SHA1

    static std::string HmacSha1(std::string_view key, std::initializer_list<std::string_view> messages); // 20 bytes
    static std::string HmacSha256(std::string_view key, std::string_view message);                       // 32 bytes
    static std::string Sha256Hex(std::string_view message);                                              // lower case
    static std::string Base64(std::string_view bytes);
    static std::optional<std::string> FromBase64(std::string_view text);
    static std::string RandomBytes(size_t count);
    static std::string RandomText(size_t length); // letters and digits
    static bool EqualInConstantTime(std::string_view a, std::string_view b);
};

}
