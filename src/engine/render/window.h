// The game's window with its graphics context. Without a display SDL draws off screen.
#pragma once

#include "engine/standard.h"

union SDL_Event;

namespace tidewake {

class Scene;

class Window {
public:
    // A null window (with a line in the log) means that no graphics can be had.
    static std::unique_ptr<Window> Open(const std::string& title, int width, int height);
    ~Window();

    // Takes what happened since the last call: size, pause and quit are handled here, everything else goes to the
    // listener (touches, keys). False when the player wants to leave.
    bool PollEvents(Scene& scene, const std::function<void(const SDL_Event&)>& listener);
    void Present();
    void Resize(int width, int height);
    static bool IsOpen(); // without a window there is nothing to draw with

private:
    Window() = default;
    bool Create(const std::string& title, int width, int height);
    void Close();
    void ReadSize();

    void* _window = nullptr;
    bool _offScreen = false;
};

}
