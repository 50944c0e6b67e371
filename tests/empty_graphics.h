// Windows that show nothing, for tests that check no pictures.
#pragma once

#include "engine/render/window.h"

#include <epoxy/gl.h>
#include <fstream>
#include <unistd.h>

namespace tidewake {

// Makes this graphics call do nothing, and returns the original function.
template<class Result, class... Arguments> auto Silence(Result (*&call)(Arguments...)) {
    return std::exchange(call, [](Arguments...) -> Result { return Result(); });
}

// A real window whose pictures stay empty, because the graphics calls that draw are skipped. It is for tests that check
// no pictures, but need a window for photos or for the clipboard, or test code that asks whether an object was
// rendered. Textures are created for real, since later tests may use them.
class UnseenWindow {
public:
    ~UnseenWindow() {
        glBufferData = _fill;
        glClear = _clear;
        glDrawElements = _draw;
    }

private:
    std::unique_ptr<Window> _window = Window::Open("Tidewake", 540, 960);
    decltype(glBufferData) _fill = Silence(glBufferData);
    decltype(glClear) _clear = Silence(glClear);
    decltype(glDrawElements) _draw = Silence(glDrawElements);
};

inline double driver = 0; // megabytes that the graphics driver took when the window was opened

inline double Resident(const std::string& process = "self") {
    std::ifstream status("/proc/" + process + "/statm");
    size_t pages = 0;
    status >> pages >> pages;
    return double(pages) * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

#if __has_feature(address_sanitizer)
constexpr bool KEEPS_FREED_MEMORY = true;
#else
constexpr bool KEEPS_FREED_MEMORY = false;
#endif

// Memory of this process, without what the graphics driver took for the window
inline double ResidentMegabytes() { return Resident() - driver; }

// A window for measuring the game's work without the work of the graphics driver: from now on, most graphics calls of
// this program do nothing.
inline Window& EmptyWindow() {
    static Window* window = [] {
        double before = Resident();
        Window* opened = Window::Open("Tidewake", 540, 960).release();
        driver = Resident() - before;
        Silence(glActiveTexture);
        Silence(glBindBuffer);
        Silence(glBindFramebuffer);
        Silence(glBindTexture);
        Silence(glBindVertexArray);
        Silence(glBufferData);
        Silence(glBufferSubData);
        Silence(glClear);
        Silence(glClearColor);
        Silence(glClearStencil);
        Silence(glColorMask);
        Silence(glDepthMask);
        Silence(glDisable);
        Silence(glDrawElements);
        Silence(glEnable);
        Silence(glGenerateMipmap);
        Silence(glScissor);
        Silence(glStencilFunc);
        Silence(glStencilMask);
        Silence(glStencilOp);
        Silence(glTexImage2D);
        Silence(glTexParameteri);
        Silence(glTexSubImage2D);
        Silence(glUniform2f);
        Silence(glUniform4f);
        Silence(glUseProgram);
        Silence(glVertexAttribIPointer);
        Silence(glVertexAttribPointer);
        Silence(glViewport);
        return opened;
    }();
    return *window;
}

}
