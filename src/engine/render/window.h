// The game's window and its graphics context. Without a display, SDL draws off screen.
#pragma once

#include "engine/standard.h"

union SDL_Event;

namespace tidewake {

class Scene;
class Texture;

class Window {
public:
    // Returns null, with the reason in the log, if the window can't be opened.
    static std::unique_ptr<Window> Open(const std::string& title, int width, int height);
    ~Window();

    // Handles the window's events since the last call, such as a change of its size, and pauses the scene while the
    // window is minimised. Also passes every event to the listener, which handles touches and keys. Returns false if
    // the player wants to quit.
    bool PollEvents(Scene& scene, const std::function<void(const SDL_Event&)>& listener);
    void Present();
    void Resize(int width, int height);
    void SetIcon(const Texture& picture); // the desktop shows it in the task bar
    static bool IsOpen();                 // OpenGL can be used only while this is true

private:
    Window() = default;
    bool Create(const std::string& title, int width, int height);
    void Close();
    void ReadSize();

    void* _window = nullptr;
    bool _offScreen = false;
};

}
