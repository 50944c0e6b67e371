// The player's screen or window. Sizes are in pixels.
#pragma once

#include "engine/vector.h"

namespace tidewake {

struct Screen {
    static inline int Width = 1080, Height = 1920;
    static inline float PixelsPerPoint = 1; // the desktop gives window sizes and mouse positions in points
    static inline float Dpi = 0;            // 0 until there is a window
};

}
