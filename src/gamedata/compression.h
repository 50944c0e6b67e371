// gzip, the format in which the game data document is stored
#pragma once

#include "engine/standard.h"

namespace tidewake {

std::string Compress(std::string_view text);                   // the same text always gives the same bytes
std::optional<std::string> Decompress(std::string_view bytes); // nullopt if damaged, incomplete or too large
}
