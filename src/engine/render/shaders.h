// The shaders and the vertex buffer with which everything is drawn.
#pragma once

#include "engine/render/material.h"

namespace tidewake {

struct View;

class Shaders {
public:
    static Shaders& Get(); // created by the first call, in the window's context

    void Clear(Color color);
    void Upload(const void* vertices, size_t vertexBytes, const void* indices, size_t indexBytes, int stride);
    void Use(ShaderKind kind, const View& view);
    void BindTexture(int unit, uint32_t handle); // handle 0: plain white
    void DrawTriangles(size_t firstIndex, size_t count);

    void Place(Rect pixels); // limits drawing to this part of the screen or target
    void BeginSolid();       // until EndSolid, everything drawn hides what lies behind it
    void EndSolid();

    void UseMask(const StencilState& stencil); // what is drawn next becomes part of this mask, or is clipped by it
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
