// Pictures as files: screenshots and photos.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// A damaged file must not ask for all memory.
constexpr int LARGEST_SIDE = 8192;

// RGBA, rows from the top, premultiplied like everything that is drawn.
struct Image {
    int Width = 0, Height = 0;
    std::vector<uint8_t> Pixels;
};

// False, with a line in the log, when the file cannot be written.
bool SavePng(const std::string& path, int width, int height, std::span<const uint8_t> rgba);

// The bytes of a JPEG file. Alpha is left out; quality goes to 100.
std::string EncodeJpeg(int width, int height, std::span<const uint8_t> rgba, int quality);

// Reads the bytes of a PNG or JPEG file; none when they are damaged.
std::optional<Image> DecodeImage(std::string_view file);

}
