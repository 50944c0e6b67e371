// The program around the scene: the window, the pace of the frames, and the end.
#pragma once

#include "engine/render/window.h"

namespace tidewake {

class Application {
public:
    // Opens a window of this size (pixels), runs frames until the player leaves, and answers the exit code. Without a
    // display it draws off screen and keeps the latest picture where TIDEWAKE_SCREEN says.
    static int Run(const std::string& title, int width, int height, const std::function<void(Scene&)>& begin);

    static void SetFrameRate(int framesPerSecond);
};

}
