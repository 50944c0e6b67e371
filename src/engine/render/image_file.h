// Pictures as PNG files, for looking at what was drawn.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// RGBA, rows from the top. False, with a line in the log, when the file cannot be written.
bool SavePng(const std::string& path, int width, int height, std::span<const uint8_t> rgba);

}
