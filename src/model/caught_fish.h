// A catch as the screens show it, long after the fish has left the sea.
#pragma once

#include "model/wire_enums.h"

namespace tidewake {

struct CaughtFish {
    uint16_t HashedId = 0; // of the species
    float ScaleFactor = 1; // its size, 1 for an average one
    float ScaleBonus = 0;  // part of it that the gear added
};

}
