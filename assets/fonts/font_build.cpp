// Renders the glyphs of a font, in all its weights, as distance fields on one texture page.
//
//   font_build OUTPUT WEIGHT=FILE,FILE ...
//
// Each character comes from the first file that has it. All files are scaled to the same height of capitals.
//
// OUTPUT/page.gray has one byte per texel: 128 on the outline, 255 at REACH texels inside it, 0 at REACH outside.
// OUTPUT/metrics.txt has a line for the page, for each weight, and for each glyph of each weight. Positions and sizes
// on the page are in texels, all other lengths in ems.

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <map>
#include <set>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_TRUETYPE_TABLES_H

constexpr int SIZE = 64;  // texels per em
constexpr int REACH = 13; // texels from the outline to the end of the distance field
constexpr int FINER = 4;  // glyphs are rendered this many times larger before their distance fields are computed
constexpr int PAGE_WIDTH = 2048;

struct File {
    std::string Name;
    int Size = 0; // pixels per em

    FT_Face Open(FT_Library library) const {
        FT_Face face;
        if (FT_New_Face(library, Name.c_str(), 0, &face)) return nullptr;
        FT_Set_Pixel_Sizes(face, 0, FT_UInt(Size));
        return face;
    }
};

struct Glyph {
    size_t File = 0;
    uint32_t Code = 0;
    std::vector<int> Weights;                // all font weights that use this glyph
    float Advance = 0, Left = 0, Bottom = 0; // ems; Left and Bottom: lower left corner, with a margin of REACH
    int Width = 0, Height = 0, X = 0, Y = 0; // texels; X and Y on the page
    std::vector<uint8_t> Texels;
};

// Given a field with 0 in some cells and a huge number in the others, computes each cell's squared distance to the
// nearest 0, one axis at a time (lower envelope of parabolas).
static void Transform(std::vector<float>& field, int width, int height) {
    auto line = [](float* values, int count, int stride) {
        std::vector<float> f(static_cast<size_t>(count)), z(static_cast<size_t>(count) + 1);
        std::vector<int> v(static_cast<size_t>(count));
        for (int i = 0; i < count; ++i) f[size_t(i)] = values[i * stride];
        int k = 0;
        v[0] = 0;
        z[0] = -INFINITY;
        z[1] = INFINITY;
        for (int q = 1; q < count; ++q) {
            float s;
            do {
                int p = v[size_t(k)];
                s = ((f[size_t(q)] + float(q * q)) - (f[size_t(p)] + float(p * p))) / float(2 * q - 2 * p);
            } while (s <= z[size_t(k)] && --k > -1);
            ++k;
            v[size_t(k)] = q;
            z[size_t(k)] = s;
            z[size_t(k) + 1] = INFINITY;
        }
        k = 0;
        for (int q = 0; q < count; ++q) {
            while (z[size_t(k) + 1] < float(q)) ++k;
            int p = v[size_t(k)];
            values[q * stride] = float((q - p) * (q - p)) + f[size_t(p)];
        }
    };
    for (int x = 0; x < width; ++x) line(&field[size_t(x)], height, width);
    for (int y = 0; y < height; ++y) line(&field[size_t(y * width)], width, 1);
}

static void MakeField(Glyph& glyph, const FT_Bitmap& bitmap, int left, int top) {
    // Align the texel grid with the glyph's origin, so that the baseline lies between the same two rows of texels in
    // all glyphs.
    auto down = [](int value) { return int(std::floor(float(value) / FINER)); };
    int x0 = down(left) - REACH, x1 = down(left + int(bitmap.width) + FINER - 1) + REACH;
    int y1 = down(top + FINER - 1) + REACH, y0 = down(top - int(bitmap.rows)) - REACH;
    glyph.Width = x1 - x0;
    glyph.Height = y1 - y0;
    glyph.Left = float(x0) / SIZE;
    glyph.Bottom = float(y0) / SIZE;

    int width = glyph.Width * FINER, height = glyph.Height * FINER;
    std::vector<float> inside(size_t(width) * size_t(height), 1e10f), outside(inside.size(), 0);
    for (int y = 0; y < int(bitmap.rows); ++y)
        for (int x = 0; x < int(bitmap.width); ++x)
            if (bitmap.buffer[y * bitmap.pitch + x] > 127) {
                size_t at = size_t(y + y1 * FINER - top) * size_t(width) + size_t(x + left - x0 * FINER);
                inside[at] = 0;
                outside[at] = 1e10f;
            }
    Transform(inside, width, height);  // squared distance to the glyph
    Transform(outside, width, height); // squared distance to the background
    glyph.Texels.resize(size_t(glyph.Width) * size_t(glyph.Height));
    for (int y = 0; y < glyph.Height; ++y)
        for (int x = 0; x < glyph.Width; ++x) {
            float distance = 0; // mean of the four cells around the texel's centre
            for (int i = 0; i < 4; ++i) {
                size_t at = size_t(y * FINER + 1 + i / 2) * size_t(width) + size_t(x * FINER + 1 + i % 2);
                distance += (outside[at] > 0 ? std::sqrt(outside[at]) - 0.5f : 0.5f - std::sqrt(inside[at])) / 4;
            }
            float value = 128 + distance / FINER / REACH * 128;
            glyph.Texels[size_t(y * glyph.Width + x)] = uint8_t(std::clamp(std::lround(value), 0l, 255l));
        }
}

int main(int count, char** arguments) {
    if (count < 3) return std::cerr << "font_build OUTPUT WEIGHT=FILE,FILE ...\n", 2;
    std::string output = arguments[1];

    std::vector<File> files;
    std::vector<Glyph> glyphs;
    std::map<std::pair<size_t, uint32_t>, size_t> places; // index in glyphs, by file and character
    std::string weights;
    FT_Library library;
    FT_Init_FreeType(&library);
    for (int i = 2; i < count; ++i) {
        std::string argument = arguments[i];
        int weight = std::stoi(argument);
        argument = argument.substr(argument.find('=') + 1) + ',';
        std::set<uint32_t> known;
        float firstCapital = 0; // height of capitals in the weight's first file, in ems
        for (size_t at = 0, end; (end = argument.find(',', at)) != std::string::npos; at = end + 1) {
            std::string name = argument.substr(at, end - at);
            size_t file = size_t(std::ranges::find(files, name, &File::Name) - files.begin());
            if (file == files.size()) files.push_back({name, SIZE * FINER});
            FT_Face face = files[file].Open(library);
            if (!face) return std::cerr << "Cannot read the font " << name << "\n", 1;
            float em = face->units_per_EM;
            auto* facts = static_cast<TT_OS2*>(FT_Get_Sfnt_Table(face, FT_SFNT_OS2));
            float capital = facts && facts->sCapHeight > 0 ? facts->sCapHeight / em : 0.7f;
            if (firstCapital == 0) {
                firstCapital = capital;
                FT_Load_Char(face, 'H', FT_LOAD_NO_HINTING);
                char line[200];
                std::snprintf(line, sizeof line, "weight %d %.4f %.4f %.4f\n", weight, face->ascender / em,
                              face->descender / em, face->glyph->metrics.horiBearingY / 64.f / SIZE / FINER);
                weights += line;
            }
            files[file].Size = int(std::lround(SIZE * FINER * firstCapital / capital));
            FT_UInt index;
            for (FT_ULong code = FT_Get_First_Char(face, &index); index; code = FT_Get_Next_Char(face, code, &index)) {
                bool wanted = (code >= 0x20 && code < 0x250) || (code >= 0x370 && code < 0x530) ||
                              (code >= 0x1E00 && code < 0x1F00) || (code >= 0x2010 && code < 0x2040) ||
                              code == 0x20AC || code == 0x2122 || code == 0x2191 || code == 0x2193 || code == 0x2212;
                if (!wanted || !known.insert(uint32_t(code)).second) continue;
                auto [place, isNew] = places.try_emplace({file, uint32_t(code)}, glyphs.size());
                if (isNew) glyphs.push_back({.File = file, .Code = uint32_t(code)});
                glyphs[place->second].Weights.push_back(weight);
            }
            FT_Done_Face(face);
        }
    }

    std::atomic<size_t> next = 0;
    auto work = [&] {
        FT_Library own;
        FT_Init_FreeType(&own);
        std::vector<FT_Face> faces;
        for (const File& file : files) faces.push_back(file.Open(own));
        for (size_t i; (i = next++) < glyphs.size();) {
            Glyph& glyph = glyphs[i];
            FT_Face face = faces[glyph.File];
            if (FT_Load_Char(face, glyph.Code, FT_LOAD_NO_HINTING | FT_LOAD_RENDER)) continue;
            FT_GlyphSlot slot = face->glyph;
            glyph.Advance = float(slot->linearHoriAdvance) / 65536 / SIZE / FINER;
            if (slot->bitmap.width) MakeField(glyph, slot->bitmap, slot->bitmap_left, slot->bitmap_top);
        }
        FT_Done_FreeType(own);
    };
    std::vector<std::thread> threads(std::max(1u, std::thread::hardware_concurrency()));
    for (auto& thread : threads) thread = std::thread(work);
    for (auto& thread : threads) thread.join();

    // Place the glyphs in rows, the tallest first.
    std::vector<Glyph*> order;
    for (Glyph& glyph : glyphs) order.push_back(&glyph);
    std::stable_sort(order.begin(), order.end(), [](auto* a, auto* b) { return a->Height > b->Height; });
    int x = 0, y = 0, shelf = 0;
    for (Glyph* glyph : order) {
        if (x + glyph->Width > PAGE_WIDTH) {
            x = 0;
            y += shelf;
            shelf = 0;
        }
        glyph->X = x;
        glyph->Y = y;
        x += glyph->Width;
        shelf = std::max(shelf, glyph->Height);
    }
    int height = y + shelf;
    std::vector<uint8_t> page(size_t(PAGE_WIDTH) * size_t(height));
    std::ofstream metrics(output + "/metrics.txt");
    metrics << "page " << PAGE_WIDTH << ' ' << height << '\n' << weights;
    for (Glyph& glyph : glyphs) {
        for (int row = 0; row < glyph.Height; ++row)
            std::copy_n(&glyph.Texels[size_t(row * glyph.Width)], glyph.Width,
                        &page[size_t(glyph.Y + row) * PAGE_WIDTH + size_t(glyph.X)]);
        for (int weight : glyph.Weights) {
            char line[200];
            std::snprintf(line, sizeof line, "glyph %d %u %.4f %.4f %.4f %d %d %d %d\n", weight, glyph.Code,
                          glyph.Advance, glyph.Left, glyph.Bottom, glyph.X, glyph.Y, glyph.Width, glyph.Height);
            metrics << line;
        }
    }
    std::ofstream(output + "/page.gray", std::ios::binary)
        .write(reinterpret_cast<char*>(page.data()), std::streamsize(page.size()));
    std::cout << glyphs.size() << " glyphs on " << PAGE_WIDTH << " x " << height << " texels\n";
    return metrics.good() ? 0 : 1;
}
