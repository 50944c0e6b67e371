// Reads and writes image files, such as screenshots and photos.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// Largest width and height in pixels, so that a damaged file can't make the game allocate all memory.
constexpr int LARGEST_SIDE = 8192;

// RGBA pixels, rows from the top. The colours are premultiplied by alpha, as Texture::Create needs them.
struct Image {
    int Width = 0, Height = 0;
    std::vector<uint8_t> Pixels;
};

// Returns false, with the reason in the log, if the file can't be written.
bool SavePng(const std::string& path, int width, int height, std::span<const uint8_t> rgba);

// Returns the bytes of a JPEG file. Alpha is ignored; the quality goes up to 100.
std::string EncodeJpeg(int width, int height, std::span<const uint8_t> rgba, int quality);

// Reads the bytes of a PNG or JPEG file. Returns nothing if they are damaged.
std::optional<Image> DecodeImage(std::string_view file);

}
