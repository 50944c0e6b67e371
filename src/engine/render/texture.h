// A picture on the graphics card.
#pragma once

#include "engine/standard.h"

namespace tidewake {

enum class TextureUse : uint8_t {
    Pictures, // mipmapped, for drawings
    Plain,    // with linear filtering but no mipmaps, for fonts and screenshots
    Tiled,    // like Pictures, but repeated
};

class Texture {
public:
    // Pixels are premultiplied RGBA, rows from the top. Each name must be unique in the whole game. Without a window
    // there is no graphics card to use, and the texture is plain white.
    static std::shared_ptr<Texture> Create(std::string name, int width, int height, std::span<const uint8_t> rgba,
                                           TextureUse use = TextureUse::Pictures);
    // Like Create, but gets the pixels from `read`, which fills in the next few rows at each call. Returns null if
    // `read` returns false. Needs a window.
    static std::shared_ptr<Texture> Load(std::string name, int width, int height,
                                         const std::function<bool(std::span<uint8_t> rows)>& read);
    // Creates a texture with one byte per pixel, which shaders read as red. Used for distance fields.
    static std::shared_ptr<Texture> CreateGray(std::string name, int width, int height, std::span<const uint8_t> gray);
    // Takes over a texture that already exists in OpenGL, such as a render target, and deletes it in the end.
    static std::shared_ptr<Texture> Adopt(std::string name, int width, int height, uint32_t handle);
    ~Texture();

    const std::string& Name() const { return _name; }
    int Width() const { return _width; }
    int Height() const { return _height; }
    uint32_t Handle() const { return _handle; }
    std::vector<uint8_t> ReadPixels() const; // RGBA, rows from the top

    void Touch(uint64_t frame) const { _lastDrawn = latestFrame = frame; } // call it when drawing the texture
    bool IsIdle() const { return _lastDrawn + 300 < latestFrame; }         // not drawn for some seconds

private:
    Texture(std::string name, int width, int height, uint32_t handle)
        : _name(std::move(name))
        , _width(width)
        , _height(height)
        , _handle(handle) {}

    std::string _name;
    int _width, _height;
    uint32_t _handle; // the texture's name in OpenGL; 0: plain white
    mutable uint64_t _lastDrawn = latestFrame;
    static inline uint64_t latestFrame = 0;
};

}
