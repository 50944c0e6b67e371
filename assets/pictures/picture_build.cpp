// Renders vector drawings and packs the pictures into texture pages.
//
//   picture_build DRAWINGS OUTPUT
//
// DRAWINGS is a file that has, for each drawing, a line of fields followed by the SVG itself:
//   PATH GROUP MODE SCALE PPU PIVOT_X PIVOT_Y LEFT BOTTOM RIGHT TOP RED GREEN BLUE BYTES
// All pictures of a GROUP share a page. SCALE is the number of pixels per unit of the drawing, and PPU the number of
// these units per world unit. The borders are in units of the drawing. The pivot is a fraction of the drawing's size,
// from its lower left corner.
// MODE is one of
//   trim   cuts off the transparent margin
//   even   cuts off equally much of the margin on opposite sides, so that the centre stays in the middle
//   whole  keeps the margin
//   edge   like whole, and repeats the outermost pixels around the picture
//   land   like edge, but first cuts off the transparent rows at the top
//
// OUTPUT is the folder for the results: for each page, a file of premultiplied RGBA with the top row first,
// compressed with zstd, and index.txt with tab-separated lines:
//   page NAME FILE WIDTH HEIGHT
//   picture PATH PAGE X Y WIDTH HEIGHT PPU PIVOT_X PIVOT_Y LEFT BOTTOM RIGHT TOP RED GREEN BLUE SHAPE...
// X and Y are measured from the page's upper left corner, and the pivot from the picture's lower left corner. All
// lengths are in pixels, and PPU in pixels per world unit. RED, GREEN and BLUE, from 0 to 255, tint the picture.
// SHAPE tells the renderer which pixels it need not blend; see shapes.h.

#include "free_space.h"
#include "shapes.h"

#include <atomic>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>
#include <string>
#include <string_view>
#include <thread>
#include <tuple>

#include <librsvg/rsvg.h>
#include <zstd.h>

constexpr int PAGE_SIDE = 4096; // pixels; the largest texture that every phone supports
constexpr int GAP = 8;          // transparent pixels between pictures, so that mipmaps don't mix them
constexpr int AIR = 2;          // transparent pixels around a trimmed picture, for smooth edges when it is rotated
constexpr int LEVEL = 1;        // of compression; higher ones save little, and the game would need more memory

struct Drawing {
    std::string Path, Group, Mode, Svg;
    double Scale = 1, Ppu = 100, PivotX = .5, PivotY = .5;
    double Borders[4] = {}; // left, bottom, right, top
    int Tint[3] = {};

    int Width = 0, Height = 0; // of the picture, in pixels
    std::vector<uint32_t> Pixels;
    const Drawing* Twin = nullptr; // an equal drawing, whose picture is used instead; null if there is none
    Area At;
};

[[noreturn]] static void Fail(const std::string& reason) {
    std::cerr << reason << "\n";
    std::exit(1);
}

static std::vector<Drawing> Read(const char* file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) Fail(std::string("Cannot read ") + file);
    std::vector<Drawing> drawings;
    for (std::string line; std::getline(in, line);) {
        Drawing drawing;
        std::istringstream fields(line);
        size_t bytes = 0;
        fields >> drawing.Path >> drawing.Group >> drawing.Mode >> drawing.Scale >> drawing.Ppu >> drawing.PivotX >>
            drawing.PivotY;
        for (double& border : drawing.Borders) fields >> border;
        for (int& channel : drawing.Tint) fields >> channel;
        if (!(fields >> bytes)) Fail("Damaged line: " + line);
        drawing.Svg.resize(bytes);
        in.read(drawing.Svg.data(), std::streamsize(bytes)).ignore(1);
        drawings.push_back(std::move(drawing));
    }
    return drawings;
}

// Cuts off the transparent margin, except for AIR pixels on each side.
static void Trim(Drawing& drawing, const std::vector<uint32_t>& pixels, int width, int height) {
    int left = width, right = -1, top = height, bottom = -1;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (pixels[size_t(y * width + x)] >> 24 > 1) {
                left = std::min(left, x);
                right = std::max(right, x);
                top = std::min(top, y);
                bottom = y;
            }
    if (right < 0) Fail(drawing.Path + " is empty");
    if (drawing.Mode == "even") {
        left = std::min(left, width - 1 - right);
        right = width - 1 - left;
        top = std::min(top, height - 1 - bottom);
        bottom = height - 1 - top;
    }
    left -= AIR;
    top -= AIR;
    drawing.Width = right + AIR + 1 - left;
    drawing.Height = bottom + AIR + 1 - top;
    drawing.PivotX -= left;
    drawing.PivotY -= height - top - drawing.Height;
    drawing.Pixels.assign(size_t(drawing.Width * drawing.Height), 0);
    for (int y = std::max(0, top); y <= bottom; ++y)
        for (int x = std::max(0, left); x <= right; ++x)
            drawing.Pixels[size_t((y - top) * drawing.Width + x - left)] = pixels[size_t(y * width + x)];
}

static void Draw(Drawing& drawing) {
    auto* data = reinterpret_cast<const guint8*>(drawing.Svg.data());
    GError* error = nullptr;
    RsvgHandle* handle = rsvg_handle_new_from_data(data, drawing.Svg.size(), &error);
    if (!handle) Fail(drawing.Path + ": " + error->message);
    double wide = 0, high = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle, &wide, &high)) Fail(drawing.Path + " has no size");
    int width = int(std::ceil(wide * drawing.Scale - .01)), height = int(std::ceil(high * drawing.Scale - .01));
    if (width < 1 || height < 1 || std::max(width, height) > 2 * PAGE_SIDE) Fail(drawing.Path + " has no sound size");

    std::vector<uint32_t> pixels(size_t(width * height));
    auto* surface = cairo_image_surface_create_for_data(reinterpret_cast<uint8_t*>(pixels.data()), CAIRO_FORMAT_ARGB32,
                                                        width, height, width * 4);
    cairo_t* cairo = cairo_create(surface);
    cairo_scale(cairo, width / wide, height / high);
    RsvgRectangle all{0, 0, wide, high};
    if (!rsvg_handle_render_document(handle, cairo, &all, &error)) Fail(drawing.Path + ": " + error->message);
    cairo_destroy(cairo);
    cairo_surface_finish(surface);
    cairo_surface_destroy(surface);
    g_object_unref(handle);

    for (uint32_t& pixel : pixels) // from cairo's order to RGBA
        pixel = (pixel & 0xff00ff00u) | (pixel >> 16 & 0xffu) | (pixel & 0xffu) << 16;
    drawing.PivotX *= width;
    drawing.PivotY *= height;
    drawing.Ppu *= drawing.Scale;
    for (double& border : drawing.Borders) border *= drawing.Scale;
    if (drawing.Mode == "trim" || drawing.Mode == "even") {
        Trim(drawing, pixels, width, height);
    } else {
        auto isSeen = [](uint32_t pixel) { return pixel >> 24 > 1; };
        auto clear = std::ranges::find_if(pixels, isSeen) - pixels.begin();
        int top = drawing.Mode == "land" ? std::max(0, int(clear) / width - AIR) : 0;
        drawing.Width = width;
        drawing.Height = height - top;
        drawing.Pixels.assign(pixels.begin() + top * width, pixels.end());
    }
    if (drawing.Width > PAGE_SIDE || drawing.Height > PAGE_SIDE) Fail(drawing.Path + " is larger than a page");
}

// Finds equal drawings of the same group, so that each is rendered and stored only once. Their tints may differ.
static void FindTwins(std::vector<Drawing>& drawings) {
    std::map<std::tuple<std::string_view, std::string_view>, const Drawing*> seen;
    for (Drawing& drawing : drawings) {
        auto [first, isNew] = seen.emplace(std::tie(drawing.Group, drawing.Svg), &drawing);
        if (!isNew) drawing.Twin = first->second;
    }
}

static void DrawAll(std::vector<Drawing>& drawings) {
    std::atomic<size_t> next = 0;
    auto work = [&] {
        for (size_t i; (i = next++) < drawings.size();)
            if (!drawings[i].Twin) Draw(drawings[i]);
    };
    const char* jobs = std::getenv("JOBS");
    std::vector<std::thread> threads(jobs ? size_t(std::max(1, std::atoi(jobs))) : std::thread::hardware_concurrency());
    for (auto& thread : threads) thread = std::thread(work);
    for (auto& thread : threads) thread.join();
}

// Places all pictures on a page of this size. False if they don't fit.
static bool Place(const std::vector<Drawing*>& pictures, int width, int height) {
    FreeSpace page(width, height);
    for (Drawing* drawing : pictures) {
        auto area = page.Take(drawing->Width + GAP, drawing->Height + GAP);
        if (!area) return false;
        drawing->At = *area;
    }
    return true;
}

// Places all pictures on the smallest page that holds them, which need not be square.
static void Pack(std::vector<Drawing*>& pictures) {
    // Tall pictures first, to waste less space.
    std::ranges::stable_sort(pictures, [](auto* a, auto* b) { return a->Height > b->Height; });
    double area = 0;
    for (const Drawing* drawing : pictures) area += double(drawing->Width + GAP) * (drawing->Height + GAP);
    for (; area < PAGE_SIDE * PAGE_SIDE; area *= 1.02)
        for (double width = std::sqrt(area) / 2; width < 2 * std::sqrt(area); width *= 1.1) {
            double height = area / width;
            if (std::max(width, height) <= PAGE_SIDE && Place(pictures, int(width), int(height))) return;
        }
    Fail("The pictures of " + pictures[0]->Group + " do not fit on one page");
}

static void Copy(const Drawing& drawing, std::vector<uint32_t>& page, int width, int height) {
    int rim = drawing.Mode == "edge" || drawing.Mode == "land" ? GAP / 2 : 0;
    for (int y = -rim; y < drawing.Height + rim; ++y)
        for (int x = -rim; x < drawing.Width + rim; ++x) {
            int toX = drawing.At.X + x, toY = drawing.At.Y + y;
            if (toX < 0 || toY < 0 || toX >= width || toY >= height) continue;
            int fromX = std::clamp(x, 0, drawing.Width - 1), fromY = std::clamp(y, 0, drawing.Height - 1);
            page[size_t(toY * width + toX)] = drawing.Pixels[size_t(fromY * drawing.Width + fromX)];
        }
}

static void WritePage(const std::vector<Drawing*>& group, const std::string& name, const std::string& folder,
                      std::ostream& index) {
    int width = 1, height = 1;
    for (const Drawing* drawing : group) {
        width = std::max(width, drawing->At.X + drawing->Width);
        height = std::max(height, drawing->At.Y + drawing->Height);
    }
    std::vector<uint32_t> page(size_t(width * height));
    for (const Drawing* drawing : group) Copy(*drawing, page, width, height);
    std::string file = name + ".rgba.zst";
    std::ranges::replace(file, '/', '-');
    std::vector<char> packed(ZSTD_compressBound(page.size() * 4));
    packed.resize(ZSTD_compress(packed.data(), packed.size(), page.data(), page.size() * 4, LEVEL));
    std::ofstream out(folder + "/" + file, std::ios::binary);
    out.write(packed.data(), std::streamsize(packed.size()));
    if (!out.flush()) Fail("Cannot write " + file);
    index << "page\t" << name << '\t' << file << '\t' << width << '\t' << height << '\n';
}

int main(int count, char** arguments) {
    if (count != 3) Fail("picture_build DRAWINGS OUTPUT");
    std::string folder = arguments[2];
    std::vector<Drawing> drawings = Read(arguments[1]);
    FindTwins(drawings);
    DrawAll(drawings);

    std::map<std::string, std::vector<Drawing*>> groups;
    for (Drawing& drawing : drawings)
        if (!drawing.Twin) groups[drawing.Group].push_back(&drawing);
    std::ofstream index(folder + "/index.txt");
    for (auto& [name, group] : groups) {
        Pack(group);
        WritePage(group, name, folder, index);
        for (const Drawing& drawing : drawings) {
            if (drawing.Group != name) continue;
            const Drawing& drawn = drawing.Twin ? *drawing.Twin : drawing;
            index << "picture\t" << drawing.Path << '\t' << name;
            index << '\t' << drawn.At.X << '\t' << drawn.At.Y << '\t' << drawn.Width << '\t' << drawn.Height << '\t'
                  << drawn.Ppu << '\t' << drawn.PivotX << '\t' << drawn.PivotY;
            for (double border : drawn.Borders) index << '\t' << border;
            for (int channel : drawing.Tint) index << '\t' << channel;
            index << '\t' << ShapeOf({drawn.Width, drawn.Height, drawn.Pixels}, drawn.Borders, drawn.Mode == "edge")
                  << '\n';
        }
    }
    if (!index.flush()) Fail("Cannot write the index");
}
