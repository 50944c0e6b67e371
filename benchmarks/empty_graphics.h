// Benchmarks measure our own work, not the graphics driver's.
#pragma once

#include "engine/render/window.h"

namespace tidewake {

// A window whose graphics calls do nothing, as long as the program runs.
Window& EmptyWindow();

double ResidentMegabytes(); // of this process, without what the driver took for the window

}
