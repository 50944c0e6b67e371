// How many baits a cast can use. The player chooses one of these numbers.
#pragma once

#include <array>

namespace tidewake {

constexpr std::array BAIT_MULTIPLIERS{1, 2, 5, 10};

}
