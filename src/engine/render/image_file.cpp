#include "engine/render/image_file.h"

#include "engine/log.h"

#include <cstdio>
#include <png.h>

namespace tidewake {

bool SavePng(const std::string& path, int width, int height, std::span<const uint8_t> rgba) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(width);
    image.height = png_uint_32(height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // Whoever looks at the file must never see half a picture.
    std::string unfinished = path + ".part";
    if (png_image_write_to_file(&image, unfinished.c_str(), 0, rgba.data(), 0, nullptr) &&
        std::rename(unfinished.c_str(), path.c_str()) == 0)
        return true;
    LogWarning("Cannot write the picture " + path + ": " + image.message);
    return false;
}

}
