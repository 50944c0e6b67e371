// Windows that show nothing.
#pragma once

#include "engine/render/window.h"

#include <epoxy/gl.h>
#include <fstream>
#include <unistd.h>

namespace tidewake {

// Gives what the call did before.
template<class Result, class... Arguments> auto Silence(Result (*&call)(Arguments...)) {
    return std::exchange(call, [](Arguments...) -> Result { return Result(); });
}

// For tests that look at no picture, though what is drawn counts as seen, and photos and the clipboard are a window's.
// Whatever outlives it, such as a texture, is real: a later test may look.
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

inline double driver = 0; // megabytes that came with the window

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

// Of this process, without what the driver took for the window
inline double ResidentMegabytes() { return Resident() - driver; }

// For figures of our own work, not of the graphics driver's: no graphics call does anything, as long as the program
// runs.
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
