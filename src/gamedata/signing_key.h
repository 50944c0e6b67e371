// The secret key with which this installation signs and checks its game data. The first data build creates it in a file
// next to the data. Only the owner of the file can read it.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct SigningKey {
    static bool Load(const std::string& folder);       // false, with an error in the log, if there is no valid key
    static bool LoadOrMake(const std::string& folder); // creates the key if there is none; only for the data build
};

}
