#include "engine/render/picture.h"

#include "engine/device/files.h"
#include "engine/log.h"
#include "engine/render/window.h"

#include <zstd.h>

namespace tidewake {

namespace {

constexpr uint8_t WHITE_PIXEL[] = {255, 255, 255, 255};

// Unpacks a page from the top, a few rows at a time, because a whole page would need up to 14 MB of memory.
class PageFile {
public:
    explicit PageFile(const PicturePage& page) : _page(page) {}
    ~PageFile() { ZSTD_freeDStream(_stream); }
    PageFile(const PageFile&) = delete;
    PageFile& operator=(const PageFile&) = delete;

    // Reads the next pixels. If the file is damaged or missing, logs a warning and returns false.
    bool Read(std::span<uint8_t> pixels) {
        ZSTD_outBuffer out{pixels.data(), pixels.size(), 0};
        size_t before;
        do {
            before = _in.pos + out.pos;
            if (ZSTD_isError(ZSTD_decompressStream(_stream, &out, &_in))) break;
        } while (out.pos < out.size && _in.pos + out.pos > before); // neither grows after the end of the file
        if (out.pos == out.size) return true;
        LogWarning("The pictures in " + _page.File + " are damaged or missing");
        return false;
    }

private:
    const PicturePage& _page;
    std::string _packed = Files::Read(_page.File).value_or("");
    ZSTD_inBuffer _in{_packed.data(), _packed.size(), 0};
    ZSTD_DStream* _stream = ZSTD_createDStream();
};

}

const std::shared_ptr<Texture>& PicturePage::Texture() const {
    // A texture that was created before there was a window is empty, and must be created again.
    if (Loaded && (Loaded->Handle() || !Window::IsOpen())) return Loaded;
    if (!Window::IsOpen()) return Loaded = Texture::Create(Name, Width, Height, {});
    PageFile file(*this);
    Loaded = Texture::Load(Name, Width, Height, [&](std::span<uint8_t> rows) { return file.Read(rows); });
    if (!Loaded) Loaded = Texture::Create(Name, 1, 1, WHITE_PIXEL);
    return Loaded;
}

void PicturePage::UnloadIdle() const {
    // Keep the white texture of a damaged page. Otherwise each new try to load the page would log a warning.
    bool damaged = Loaded && Loaded->Width() != Width;
    if (Loaded && Loaded.use_count() == 1 && Loaded->IsIdle() && !damaged) Loaded.reset();
}

Vec2 Picture::Bent(Vec2 point, float degrees) const {
    constexpr float STRAIGHT = 0.1f; // degrees; a smaller bend can't be seen, and would lead to rounding errors
    if (std::abs(degrees) < STRAIGHT || point.X <= 0) return point;
    float radius = (Corner().X + Size().X) / (degrees * DEGREES), angle = point.X / radius;
    return {(radius - point.Y) * std::sin(angle), radius - (radius - point.Y) * std::cos(angle)};
}

std::shared_ptr<Texture> Picture::CutOut() const {
    int width = int(Pixels.Width), height = int(Pixels.Height);
    if (!Window::IsOpen()) return Texture::Create(Path, width, height, {});
    int left = int(Pixels.X), top = int(float(Page->Height) - Pixels.Y) - height;
    PageFile file(*Page);
    std::vector<uint8_t> row(size_t(Page->Width) * 4), pixels;
    for (int y = 0; y < top + height; ++y) {
        if (!file.Read(row)) return Texture::Create(Path, 1, 1, WHITE_PIXEL);
        if (y >= top) pixels.insert(pixels.end(), row.begin() + left * 4, row.begin() + (left + width) * 4);
    }
    return Texture::Create(Path, width, height, pixels, TextureUse::Tiled);
}

}
