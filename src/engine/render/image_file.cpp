#include "engine/render/image_file.h"

#include "engine/log.h"

#include <csetjmp>
#include <cstdio>
#include <jpeglib.h>
#include <png.h>

namespace tidewake {

namespace {

// After an error, libjpeg jumps to Leave instead of ending the program.
struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf Leave;

    JpegErrors() {
        jpeg_std_error(this);
        error_exit = [](j_common_ptr jpeg) { std::longjmp(static_cast<JpegErrors*>(jpeg->err)->Leave, 1); };
        output_message = [](j_common_ptr) {};
    }
};

// The jump to JpegErrors::Leave skips destructors, so ReadJpeg and WriteJpeg have no local variables that need one.

bool ReadJpeg(std::string_view file, Image& image) {
    JpegErrors errors;
    jpeg_decompress_struct jpeg{};
    jpeg.err = &errors;
    if (setjmp(errors.Leave)) {
        jpeg_destroy_decompress(&jpeg);
        return false;
    }
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const uint8_t*>(file.data()), file.size());
    jpeg_read_header(&jpeg, TRUE);
    jpeg.out_color_space = JCS_EXT_RGBA;
    bool good = jpeg.image_width <= LARGEST_SIDE && jpeg.image_height <= LARGEST_SIDE;
    if (good) {
        jpeg_start_decompress(&jpeg);
        image.Width = int(jpeg.output_width);
        image.Height = int(jpeg.output_height);
        image.Pixels.resize(size_t(image.Width) * size_t(image.Height) * 4);
        while (jpeg.output_scanline < jpeg.output_height) {
            uint8_t* row = &image.Pixels[size_t(jpeg.output_scanline) * size_t(image.Width) * 4];
            jpeg_read_scanlines(&jpeg, &row, 1);
        }
        good = errors.num_warnings == 0; // if a file ends too early, there is only a warning
    }
    jpeg_destroy_decompress(&jpeg);
    return good;
}

bool WriteJpeg(int width, int height, const uint8_t* rgba, int quality, uint8_t** bytes, unsigned long* size) {
    JpegErrors errors;
    jpeg_compress_struct jpeg{};
    jpeg.err = &errors;
    if (setjmp(errors.Leave)) {
        jpeg_destroy_compress(&jpeg);
        return false;
    }
    jpeg_create_compress(&jpeg);
    jpeg_mem_dest(&jpeg, bytes, size);
    jpeg.image_width = unsigned(width);
    jpeg.image_height = unsigned(height);
    jpeg.input_components = 4;
    jpeg.in_color_space = JCS_EXT_RGBX;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, quality, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    while (jpeg.next_scanline < jpeg.image_height) {
        auto* row = const_cast<uint8_t*>(rgba + size_t(jpeg.next_scanline) * size_t(width) * 4);
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    return true;
}

bool ReadPng(std::string_view file, Image& image) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return false;
    png.format = PNG_FORMAT_RGBA;
    if (png.width > LARGEST_SIDE || png.height > LARGEST_SIDE) {
        png_image_free(&png);
        return false;
    }
    image.Width = int(png.width);
    image.Height = int(png.height);
    image.Pixels.resize(PNG_IMAGE_SIZE(png));
    if (!png_image_finish_read(&png, nullptr, image.Pixels.data(), 0, nullptr)) return false;
    for (size_t i = 0; i < image.Pixels.size(); i += 4)
        for (size_t c = 0; c < 3; ++c)
            image.Pixels[i + c] = uint8_t((image.Pixels[i + c] * image.Pixels[i + 3] + 127) / 255);
    return true;
}

}

bool SavePng(const std::string& path, int width, int height, std::span<const uint8_t> rgba) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(width);
    image.height = png_uint_32(height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // Another program that reads the file must never see an incomplete picture.
    std::string unfinished = path + ".part";
    if (png_image_write_to_file(&image, unfinished.c_str(), 0, rgba.data(), 0, nullptr) &&
        std::rename(unfinished.c_str(), path.c_str()) == 0)
        return true;
    LogWarning("Cannot write the picture " + path + ": " + image.message);
    return false;
}

std::string EncodeJpeg(int width, int height, std::span<const uint8_t> rgba, int quality) {
    uint8_t* bytes = nullptr;
    unsigned long size = 0;
    std::string file;
    if (WriteJpeg(width, height, rgba.data(), quality, &bytes, &size))
        file.assign(reinterpret_cast<char*>(bytes), size);
    std::free(bytes);
    return file;
}

std::optional<Image> DecodeImage(std::string_view file) {
    Image image;
    bool good = file.starts_with("\x89PNG") ? ReadPng(file, image) : ReadJpeg(file, image);
    if (!good) return std::nullopt;
    return image;
}

}
