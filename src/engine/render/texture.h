// A picture on the graphics card.
#pragma once

#include "engine/standard.h"

namespace tidewake {

enum class TextureUse : uint8_t {
    Pictures, // mipmapped, for drawings
    Plain,    // linear without mipmaps: fonts, screenshots, render targets
    Tiled,    // as Pictures, but repeats
};

class Texture {
public:
    // Pixels are premultiplied RGBA, rows from the top. Names are unique over the whole game. Without a window there is
    // no graphics card to keep them, and the texture is plain white.
    static std::shared_ptr<Texture> Create(std::string name, int width, int height, std::span<const uint8_t> rgba,
                                           TextureUse use = TextureUse::Pictures);
    // One byte a pixel, read as red: distance fields.
    static std::shared_ptr<Texture> CreateGray(std::string name, int width, int height, std::span<const uint8_t> gray);
    // Takes over a texture that something else made, such as a render target.
    static std::shared_ptr<Texture> Adopt(std::string name, int width, int height, uint32_t handle);
    ~Texture();

    const std::string& Name() const { return _name; }
    int Width() const { return _width; }
    int Height() const { return _height; }
    uint32_t Handle() const { return _handle; }
    std::vector<uint8_t> ReadPixels() const; // RGBA, rows from the top

    void Touch(uint64_t frame) const { _lastDrawn = latestFrame = frame; } // it is drawn in this frame
    bool IsIdle() const { return _lastDrawn + 300 < latestFrame; }         // for some seconds

private:
    Texture(std::string name, int width, int height, uint32_t handle)
        : _name(std::move(name))
        , _width(width)
        , _height(height)
        , _handle(handle) {}

    std::string _name;
    int _width, _height;
    uint32_t _handle; // the graphics card's name for it; 0: plain white
    mutable uint64_t _lastDrawn = latestFrame;
    static inline uint64_t latestFrame = 0;
};

}
