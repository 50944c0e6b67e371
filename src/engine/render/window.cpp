#include "engine/render/window.h"

#include "engine/log.h"
#include "engine/render/screen.h"
#include "engine/scene.h"

#include <SDL.h>

namespace tidewake {

static SDL_Window* Sdl(void* window) { return static_cast<SDL_Window*>(window); }

std::unique_ptr<Window> Window::Open(const std::string& title, int width, int height) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // a finger must not come twice
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "0");
    std::unique_ptr<Window> window(new Window);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS)) {
        LogError(std::string("No display and no off-screen drawing: ") + SDL_GetError());
        return nullptr;
    }
    static bool loaded = !SDL_GL_LoadLibrary(nullptr); // keeps the driver between two windows
    (void)loaded;
    const char* driver = SDL_GetCurrentVideoDriver();
    window->_offScreen = driver && (std::string_view(driver) == "offscreen" || std::string_view(driver) == "dummy");
    for (auto [name, value] : {std::pair{SDL_GL_CONTEXT_PROFILE_MASK, int(SDL_GL_CONTEXT_PROFILE_ES)},
                               {SDL_GL_CONTEXT_MAJOR_VERSION, 3}, {SDL_GL_CONTEXT_MINOR_VERSION, 0},
                               {SDL_GL_STENCIL_SIZE, 8}, {SDL_GL_DEPTH_SIZE, 0}, {SDL_GL_DOUBLEBUFFER, 1}})
        SDL_GL_SetAttribute(name, value);
    // Four samples a pixel where they can be had.
    for (int samples : {4, 0}) {
        SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples ? 1 : 0);
        SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
        window->_window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                           SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
        if (window->_window) window->_context = SDL_GL_CreateContext(Sdl(window->_window));
        if (window->_context) break;
        if (window->_window) SDL_DestroyWindow(Sdl(std::exchange(window->_window, nullptr)));
    }
    if (!window->_context) {
        LogError(std::string("No OpenGL ES 3: ") + SDL_GetError());
        return nullptr;
    }
    SDL_GL_SetSwapInterval(1);
    window->ReadSize();
    float dpi = 0;
    if (!SDL_GetDisplayDPI(0, &dpi, nullptr, nullptr)) Screen::Dpi = dpi;
    return window;
}

Window::~Window() {
    if (_context) SDL_GL_DeleteContext(_context);
    if (_window) SDL_DestroyWindow(Sdl(_window));
}

void Window::ReadSize() {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(Sdl(_window), &width, &height);
    if (width <= 0 || height <= 0) return; // minimised
    Screen::Width = width;
    Screen::Height = height;
}

void Window::Resize(int width, int height) {
    SDL_SetWindowSize(Sdl(_window), width, height);
    ReadSize();
}

bool Window::PollEvents(Scene& scene, const std::function<void(const SDL_Event&)>& listener) {
    bool stays = true;
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        if (event.type == SDL_QUIT) stays = false;
        if (event.type == SDL_APP_WILLENTERBACKGROUND) scene.SetPaused(true);
        if (event.type == SDL_APP_DIDENTERFOREGROUND) scene.SetPaused(false);
        if (event.type == SDL_WINDOWEVENT) {
            switch (event.window.event) {
            case SDL_WINDOWEVENT_SIZE_CHANGED: ReadSize(); break;
            case SDL_WINDOWEVENT_MINIMIZED: scene.SetPaused(true); break;
            case SDL_WINDOWEVENT_RESTORED: scene.SetPaused(false); break;
            }
        }
        if (listener) listener(event);
    }
    return stays;
}

bool Window::IsOpen() { return SDL_GL_GetCurrentContext(); }

void Window::Present() { SDL_GL_SwapWindow(Sdl(_window)); }

}
