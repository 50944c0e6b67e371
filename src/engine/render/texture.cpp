#include "engine/render/texture.h"

#include "engine/render/window.h"

#include <epoxy/gl.h>

namespace tidewake {

static uint32_t Upload(int width, int height, const void* pixels, TextureUse use, bool gray) {
    if (!Window::IsOpen()) return 0;
    uint32_t handle = 0;
    glGenTextures(1, &handle);
    glBindTexture(GL_TEXTURE_2D, handle);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, gray ? GL_R8 : GL_RGBA8, width, height, 0, gray ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels);
    bool mipmaps = use != TextureUse::Plain;
    if (mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    int wrap = use == TextureUse::Tiled ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    return handle;
}

std::shared_ptr<Texture> Texture::Create(std::string name, int width, int height, std::span<const uint8_t> rgba,
                                         TextureUse use) {
    return Adopt(std::move(name), width, height, Upload(width, height, rgba.data(), use, false));
}

std::shared_ptr<Texture> Texture::Load(std::string name, int width, int height,
                                       const std::function<bool(std::span<uint8_t> rows)>& read) {
    constexpr int ROWS = 64;
    auto texture = Create(std::move(name), width, height, {}, TextureUse::Plain);
    for (int top = 0; top < height; top += ROWS) {
        int count = std::min(ROWS, height - top);
        std::vector<uint8_t> rows(size_t(width) * size_t(count) * 4);
        if (!read(rows)) return nullptr;
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, top, width, count, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    }
    glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    return texture;
}

std::shared_ptr<Texture> Texture::CreateGray(std::string name, int width, int height, std::span<const uint8_t> gray) {
    return Adopt(std::move(name), width, height, Upload(width, height, gray.data(), TextureUse::Plain, true));
}

std::shared_ptr<Texture> Texture::Adopt(std::string name, int width, int height, uint32_t handle) {
    return std::shared_ptr<Texture>(new Texture(std::move(name), width, height, handle));
}

Texture::~Texture() {
    if (_handle && Window::IsOpen()) glDeleteTextures(1, &_handle);
}

std::vector<uint8_t> Texture::ReadPixels() const {
    std::vector<uint8_t> pixels(size_t(_width) * size_t(_height) * 4);
    if (!_handle || !Window::IsOpen()) return pixels;
    uint32_t frame = 0;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _handle, 0);
    glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDeleteFramebuffers(1, &frame);
    return pixels;
}

}
