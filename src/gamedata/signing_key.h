// The secret with which this installation signs and checks its game data. It is made by the first build and stays in a
// file that only its owner can read, beside the data and never inside it.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct SigningKey {
    static bool Load(const std::string& folder);       // false, with an error in the log, when there is none
    static bool LoadOrMake(const std::string& folder); // for the data build alone
};

}
