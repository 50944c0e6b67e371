// Runs the scene in a window, at a steady frame rate.
#pragma once

#include "engine/render/window.h"

namespace tidewake {

class Application {
public:
    // Opens a window of this size, or a smaller one if the screen is too low. Runs frames until the player quits, and
    // returns the exit code. Without a display, draws off screen. If TIDEWAKE_SCREEN names a file, the screen is saved
    // there every second. The icon is the path of a picture.
    static int Run(const std::string& title, std::string_view icon, int width, int height,
                   const std::function<void(Scene&)>& begin);

    static void SetFrameRate(int framesPerSecond);
};

}
