#include "benchmarks/empty_graphics.h"

#include <epoxy/gl.h>

namespace tidewake {

template<class Result, class... Arguments> static void Silence(Result (*&call)(Arguments...)) {
    call = [](Arguments...) -> Result { return Result(); };
}

Window& EmptyWindow() {
    static Window* window = [] {
        Window* opened = Window::Open("Benchmark", 1080, 1920).release();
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
