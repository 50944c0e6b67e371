// The few shader programs and the one vertex buffer that everything is drawn with.
#pragma once

#include "engine/render/material.h"

namespace tidewake {

struct View;

class Programs {
public:
    static Programs& Get(); // made on first use, in the window's context

    void Upload(const void* vertices, size_t vertexBytes, const void* indices, size_t indexBytes, int stride);
    void Use(ShaderKind kind, const View& view);
    void BindTexture(int unit, uint32_t handle); // 0: plain white
    void DrawTriangles(uint32_t firstIndex, uint32_t count);

    void DrawInside(uint8_t mask);               // 0: everywhere
    void BeginMask(const StencilState& stencil); // until the end, a draw only marks its shape
    void EndMask();

private:
    Programs();
    uint32_t Build(ShaderKind kind);

    struct Program {
        uint32_t Handle = 0;
        int Placement = -1, Turn = -1;
    };
    std::array<Program, size_t(ShaderKind::COUNT)> _programs;
    uint32_t _vertexArray = 0, _vertexBuffer = 0, _indexBuffer = 0, _white = 0;
    int _stride = 0;
    uint8_t _inside = 0; // the mask that draws are limited to
};

}
