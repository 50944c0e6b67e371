#include "engine/render/window.h"

#include "engine/log.h"
#include "engine/render/screen.h"
#include "engine/render/texture.h"
#include "engine/scene.h"

#include <epoxy/gl.h>
#include <SDL.h>

namespace tidewake {

static SDL_Window* Sdl(void* window) { return static_cast<SDL_Window*>(window); }

// Shared by all windows, so that textures and shaders stay valid when a window replaces another.
static SDL_GLContext context = nullptr;
static GLsync frame = nullptr; // tells when the latest frame has been drawn

// Returns the DPI that the player has chosen for an X11 desktop, such as 192 if it is scaled to 200 %, or 0 if they
// haven't chosen any. SDL ignores this setting if it knows the monitors.
static float DesktopDpi() {
    void* xlib = SDL_LoadObject("libX11.so.6");
    auto open = reinterpret_cast<void* (*)(const char*)>(SDL_LoadFunction(xlib, "XOpenDisplay"));
    auto read = reinterpret_cast<char* (*)(void*, const char*, const char*)>(SDL_LoadFunction(xlib, "XGetDefault"));
    auto close = reinterpret_cast<int (*)(void*)>(SDL_LoadFunction(xlib, "XCloseDisplay"));
    void* display = open && read && close ? open(nullptr) : nullptr;
    if (!display) return 0;
    const char* text = read(display, "Xft", "dpi");
    float dpi = text ? std::strtof(text, nullptr) : 0;
    close(display);
    return dpi;
}

// Treats televisions and virtual machines like ordinary monitors. Large pixels don't make a mouse easier to hold still,
// many televisions claim to be 160 mm wide, some monitors claim 1 mm, and virtual machines don't report their DPI.
static float Dpi(int display) {
    constexpr float MONITOR = 96;
    float dpi = 0, horizontal = 0;
    SDL_Rect area;
    if (SDL_GetDisplayDPI(display, &dpi, &horizontal, nullptr) || SDL_GetDisplayBounds(display, &area)) return MONITOR;
    float width = float(area.w) / horizontal * 25.4f; // in millimetres
    bool isWrong = dpi > 800 || std::abs(width - 160) < 1;
    return isWrong ? MONITOR : std::max(dpi, MONITOR);
}

// The game has the shape of a phone, so its window may be higher than a laptop's screen. Shrinks the window if
// necessary, and centres it in the area that the desktop's panels leave free.
static void Fit(SDL_Rect& window) {
    constexpr int TITLE = 40; // height of a large title bar
    SDL_Rect free;
    if (SDL_GetDisplayUsableBounds(0, &free) || SDL_RectEmpty(&free)) return;
    // X11 measures windows in pixels. Where these are small, as on 4K laptops, or where the player has scaled the
    // desktop, the window must be twice as large.
    if (SDL_GetCurrentVideoDriver() == std::string_view("x11") && std::max(Dpi(0), DesktopDpi()) >= 144) {
        window.w *= 2;
        window.h *= 2;
    }
    int height = std::min(window.h, free.h - 2 * TITLE), width = window.w * height / window.h;
    window = {free.x + (free.w - width) / 2, free.y + (free.h - height) / 2, width, height};
}

static bool StartVideo(const std::string& title) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // otherwise a touch would also count as a mouse click
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0"); // otherwise KDE turns off all desktop effects
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "0");
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str()); // the desktop's volume settings show it
    // GNOME shows this name in the top bar and when switching between windows. SDL uses it under Wayland, too.
    SDL_setenv("SDL_VIDEO_X11_WMCLASS", title.c_str(), 1);

    constexpr uint32_t VIDEO = SDL_INIT_VIDEO | SDL_INIT_EVENTS;
    if (!SDL_InitSubSystem(VIDEO)) return true;
    // A remote desktop may have no monitors. The SDL of Debian 12 then finds its screen only without XRandR.
    SDL_SetHint(SDL_HINT_VIDEO_X11_XRANDR, "0");
    return !SDL_InitSubSystem(VIDEO);
}

std::unique_ptr<Window> Window::Open(const std::string& title, int width, int height) {
    if (!StartVideo(title)) {
        LogError(std::string("Cannot start the video system: ") + SDL_GetError());
        return nullptr;
    }
    // SDL chooses the driver's library by these attributes, so set them first.
    for (auto [name, value] : {std::pair{SDL_GL_CONTEXT_PROFILE_MASK, int(SDL_GL_CONTEXT_PROFILE_ES)},
                               {SDL_GL_CONTEXT_MAJOR_VERSION, 3},
                               {SDL_GL_CONTEXT_MINOR_VERSION, 0},
                               {SDL_GL_STENCIL_SIZE, 8},
                               {SDL_GL_DEPTH_SIZE, 24},
                               {SDL_GL_DOUBLEBUFFER, 1}})
        SDL_GL_SetAttribute(name, value);
    SDL_GL_LoadLibrary(nullptr); // keeps the driver loaded when the window is replaced
    std::unique_ptr<Window> window(new Window);
    const char* driver = SDL_GetCurrentVideoDriver();
    window->_offScreen = driver && std::string_view(driver) == "offscreen";
    if (window->_offScreen && !SDL_getenv("SDL_VIDEODRIVER")) LogInformation("No display found; drawing off screen");
    if (window->Create(title, width, height)) return window;

    std::string problem = std::string("Cannot open a window with OpenGL ES 3: ") + SDL_GetError();
    // Old graphics cards and some virtual machines only support OpenGL ES 2, and some remote desktops, such as
    // TightVNC, have no GLX. Drawing without the graphics card and through EGL works there.
    if (SDL_GetHint(SDL_HINT_VIDEO_X11_FORCE_EGL)) { // this was the second try
        LogError(problem);
        return nullptr;
    }
    LogWarning(problem + ". Trying again without the graphics card");
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    SDL_setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1); // the driver reads it when the video system starts
    SDL_GL_UnloadLibrary();                      // otherwise, drawing off screen would still use the graphics card
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return Open(title, width, height);
}

bool Window::Create(const std::string& title, int width, int height) {
    SDL_Rect place{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height};
    if (!_offScreen) Fit(place);
    SDL_Window* window = SDL_CreateWindow(title.c_str(), place.x, place.y, place.w, place.h,
                                          SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) return false;
    if (!context) context = SDL_GL_CreateContext(window);
    if (!context || SDL_GL_MakeCurrent(window, context)) {
        SDL_DestroyWindow(window);
        return false;
    }
    _window = window;
    SDL_GL_SetSwapInterval(1);
    ReadSize();
    return true;
}

void Window::Close() {
    if (!_window) return;
    SDL_GL_MakeCurrent(nullptr, nullptr);
    SDL_DestroyWindow(Sdl(std::exchange(_window, nullptr)));
}

Window::~Window() { Close(); }

void Window::ReadSize() {
    int width = 0, height = 0, points = 0;
    SDL_GL_GetDrawableSize(Sdl(_window), &width, &height);
    if (width <= 0 || height <= 0) return; // minimised
    Screen::Width = width;
    Screen::Height = height;
    SDL_GetWindowSize(Sdl(_window), &points, nullptr);
    Screen::PixelsPerPoint = float(width) / float(points);
    Screen::Dpi = Dpi(SDL_GetWindowDisplayIndex(Sdl(_window)));
}

void Window::Resize(int width, int height) {
    if (_offScreen) { // an off-screen window can't change its size, so it is created again
        std::string title = SDL_GetWindowTitle(Sdl(_window));
        Close();
        if (!Create(title, width, height)) LogError(std::string("Cannot reopen the window: ") + SDL_GetError());
        return;
    }
    SDL_SetWindowSize(Sdl(_window), width, height);
    ReadSize();
}

void Window::SetIcon(const Texture& picture) {
    auto pixels = picture.ReadPixels();
    int width = picture.Width(), height = picture.Height();
    SDL_Surface* icon =
        SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(Sdl(_window), icon);
    SDL_FreeSurface(icon);
}

bool Window::PollEvents(Scene& scene, const std::function<void(const SDL_Event&)>& listener) {
    bool stays = true;
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        if (event.type == SDL_QUIT || event.type == SDL_APP_TERMINATING) stays = false;
        if (event.type == SDL_APP_WILLENTERBACKGROUND) scene.SetPaused(true);
        if (event.type == SDL_APP_DIDENTERFOREGROUND) scene.SetPaused(false);
        if (event.type == SDL_WINDOWEVENT) {
            switch (event.window.event) {
            case SDL_WINDOWEVENT_SIZE_CHANGED:
            case SDL_WINDOWEVENT_DISPLAY_CHANGED: ReadSize(); break;
            case SDL_WINDOWEVENT_MINIMIZED:
                scene.SetPaused(true);
                SDL_EnableScreenSaver();
                break;
            case SDL_WINDOWEVENT_RESTORED:
                scene.SetPaused(false);
                SDL_DisableScreenSaver();
                break;
            }
        }
        if (listener) listener(event);
    }
    return stays;
}

bool Window::IsOpen() { return SDL_GL_GetCurrentContext(); }

// Lets at most two frames wait for the graphics card. Off screen, nothing else limits them, and the driver would need
// gigabytes of memory.
void Window::Present() {
    constexpr uint64_t LONGEST = 1'000'000'000; // longest wait for the graphics card, in nanoseconds
    SDL_GL_SwapWindow(Sdl(_window));
    GLsync before = std::exchange(frame, glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0));
    if (!before) return;
    glClientWaitSync(before, GL_SYNC_FLUSH_COMMANDS_BIT, LONGEST);
    glDeleteSync(before);
}

}
