// The few shaders and the one vertex buffer that everything is drawn with.
#pragma once

#include "engine/render/material.h"

namespace tidewake {

struct View;

class Shaders {
public:
    static Shaders& Get(); // made on first use, in the window's context

    void Clear(Color color);
    void Upload(const void* vertices, size_t vertexBytes, const void* indices, size_t indexBytes, int stride);
    void Use(ShaderKind kind, const View& view);
    void BindTexture(int unit, uint32_t handle); // 0: plain white
    void DrawTriangles(size_t firstIndex, size_t count);

    void Place(Rect pixels); // of the screen or the target: nothing is drawn beside them
    void BeginSolid();       // until the end, what is drawn hides what lies behind it
    void EndSolid();

    void UseMask(const StencilState& stencil); // draws mark its shape, or stay inside it
    void ClearMasks();

private:
    Shaders();
    uint32_t Build(ShaderKind kind);

    struct Program {
        uint32_t Handle = 0;
        int Placement = -1, Turn = -1;
    };
    std::array<Program, size_t(ShaderKind::COUNT)> _programs;
    uint32_t _vertexArray = 0, _vertexBuffer = 0, _indexBuffer = 0, _white = 0;
    int _stride = 0;
    StencilState _mask;
};

}
