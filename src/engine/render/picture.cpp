#include "engine/render/picture.h"

#include "engine/log.h"
#include "engine/render/window.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace tidewake {

namespace {

constexpr uint8_t WHITE_PIXEL[] = {255, 255, 255, 255};

// The pixels of a page, mapped from its file instead of loaded. If the file is missing or has a wrong size, this
// converts to false, and a warning is logged.
class PagePixels {
public:
    explicit PagePixels(const PicturePage& page) : _size(size_t(page.Width) * size_t(page.Height) * 4) {
        int file = open(page.File.c_str(), O_RDONLY | O_CLOEXEC);
        struct stat facts;
        if (file >= 0 && !fstat(file, &facts) && size_t(facts.st_size) == _size)
            _start = mmap(nullptr, _size, PROT_READ, MAP_PRIVATE, file, 0);
        if (file >= 0) close(file);
        if (!*this) LogWarning("The pictures in " + page.File + " are damaged or missing");
    }
    ~PagePixels() {
        if (*this) munmap(_start, _size);
    }
    PagePixels(const PagePixels&) = delete;
    PagePixels& operator=(const PagePixels&) = delete;

    explicit operator bool() const { return _start != MAP_FAILED; }
    std::span<const uint8_t> All() const { return {static_cast<const uint8_t*>(_start), _size}; }

private:
    size_t _size;
    void* _start = MAP_FAILED;
};

}

const std::shared_ptr<Texture>& PicturePage::Texture() const {
    // A texture that was created before there was a window is empty, and must be created again.
    if (Loaded && (Loaded->Handle() || !Window::IsOpen())) return Loaded;
    if (!Window::IsOpen()) return Loaded = Texture::Create(Name, Width, Height, {});
    PagePixels pixels(*this);
    return Loaded =
               pixels ? Texture::Create(Name, Width, Height, pixels.All()) : Texture::Create(Name, 1, 1, WHITE_PIXEL);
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
    PagePixels page(*Page);
    if (!page) return Texture::Create(Path, 1, 1, WHITE_PIXEL);
    std::vector<uint8_t> pixels;
    pixels.reserve(size_t(width) * size_t(height) * 4);
    size_t left = size_t(Pixels.X), top = size_t(float(Page->Height) - Pixels.Y - Pixels.Height);
    for (size_t row = top; row < top + size_t(height); ++row) {
        auto from = page.All().subspan((row * size_t(Page->Width) + left) * 4, size_t(width) * 4);
        pixels.insert(pixels.end(), from.begin(), from.end());
    }
    return Texture::Create(Path, width, height, pixels, TextureUse::Tiled);
}

}
