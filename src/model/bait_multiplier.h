// How many baits one cast may take: the player chooses.
#pragma once

#include <array>

namespace tidewake {

constexpr std::array BAIT_MULTIPLIERS{1, 2, 5, 10};

}
