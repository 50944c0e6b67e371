// A window whose graphics calls do nothing, as long as the program runs: for figures of our own work, not of the
// graphics driver's, and for tests that look at no picture.
#pragma once

#include "engine/render/window.h"

#include <epoxy/gl.h>
#include <fstream>
#include <unistd.h>

namespace tidewake {

template<class Result, class... Arguments> void Silence(Result (*&call)(Arguments...)) {
    call = [](Arguments...) -> Result { return Result(); };
}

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
