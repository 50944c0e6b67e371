// Describes which parts of a picture are transparent or have a simple colour, so that the renderer can draw it faster.
// The description is one of
//   any                           no such parts
//   plain RED GREEN BLUE ALPHA    everything between the borders has this colour
//   ramp Y RED GREEN BLUE ALPHA…  The colour changes only from row to row. These are the colours at some heights, from
//                                 the top down; those in between are interpolated.
//   outline POINTS TOP BOTTOM… RED GREEN BLUE TOP BOTTOM…
//                                 Everything above an upper line and below a lower line is transparent. The lines go
//                                 from left to right through POINTS evenly spaced points, whose heights come first.
//                                 Next are a colour and, for each column between two points, the rows that have only
//                                 this colour.
// Y, TOP and BOTTOM are in pixels from the picture's upper edge. Colours are premultiplied, from 0 to 255.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <map>
#include <sstream>
#include <string>
#include <vector>

struct PictureView {
    int Width, Height;
    const std::vector<uint32_t>& Pixels;

    uint32_t At(int x, int y) const { return Pixels[size_t(y * Width + x)]; }
    bool IsClear(int x, int y) const { return !At(x, y); }
};

inline int Channel(uint32_t pixel, int number) { return int(pixel >> 8 * number & 255); }

inline std::string Colour(uint32_t pixel) {
    std::ostringstream text;
    for (int i = 0; i < 4; ++i) text << '\t' << Channel(pixel, i);
    return text.str();
}

inline bool IsPlain(const PictureView& picture, const double (&borders)[4]) {
    auto [left, bottom, right, top] = borders;
    int x0 = int(left), x1 = picture.Width - int(right), y0 = int(top), y1 = picture.Height - int(bottom);
    for (int y = y0; y < y1; ++y)
        for (int x = x0; x < x1; ++x)
            if (picture.At(x, y) != picture.At(x0, y0)) return false;
    return x0 < x1 && y0 < y1;
}

// Returns rows between which the colours can be interpolated, with an error of at most 1 of 255. Empty if the colour
// changes within a row.
inline std::vector<int> RampOf(const PictureView& picture) {
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 1; x < picture.Width; ++x)
            if (picture.At(x, y) != picture.At(0, y)) return {};
    auto isStraight = [&](int from, int to) {
        for (int y = from + 1; y < to; ++y)
            for (int i = 0; i < 4; ++i) {
                int start = Channel(picture.At(0, from), i), end = Channel(picture.At(0, to), i);
                if (std::abs(start * (to - from) + (end - start) * (y - from) -
                             Channel(picture.At(0, y), i) * (to - from)) > to - from)
                    return false;
            }
        return true;
    };
    std::vector<int> rows{0};
    while (rows.back() < picture.Height - 1) {
        int next = rows.back() + 1;
        while (next < picture.Height - 1 && isStraight(rows.back(), next + 1)) ++next;
        rows.push_back(next);
    }
    return rows;
}

struct Span {
    int Top, Bottom;
};

inline double MeanHeight(const std::vector<Span>& spans) {
    double sum = 0;
    for (Span span : spans) sum += span.Bottom - span.Top;
    return sum / double(spans.size());
}

// Returns the two lines that enclose all visible pixels of the picture, one above and one below them. Divides the
// picture into columns; each Span has the heights of both lines at one edge of a column. Empty for small pictures.
inline std::vector<Span> OutlineOf(const PictureView& picture) {
    constexpr int COLUMN = 32; // least width in pixels
    constexpr int BLUR = 4;    // mipmaps mix pixels up to this far apart
    int columns = std::min(32, picture.Width / COLUMN);
    if (columns < 2 || picture.Height < 2 * COLUMN) return {};
    std::vector<Span> outline(size_t(columns + 1), {picture.Height, 0});
    for (int column = 0; column < columns; ++column) {
        Span seen{picture.Height, 0};
        int end = std::min(picture.Width, picture.Width * (column + 1) / columns + 1 + BLUR);
        for (int x = std::max(0, picture.Width * column / columns - BLUR); x < end; ++x)
            for (int y = 0; y < picture.Height; ++y)
                if (!picture.IsClear(x, y)) seen = {std::min(seen.Top, y - BLUR), std::max(seen.Bottom, y + 1 + BLUR)};
        // The lines must enclose all visible pixels of the column, so both edges of the column get the highest and the
        // lowest of these pixels' rows.
        for (Span* side : {&outline[size_t(column)], &outline[size_t(column + 1)]})
            *side = {std::min(side->Top, std::max(seen.Top, 0)),
                     std::max(side->Bottom, std::min(seen.Bottom, picture.Height))};
    }
    // If the columns next to an edge have no visible pixels, the edge's Top is still greater than its Bottom. Make the
    // two equal.
    for (Span& side : outline) side.Top = std::min(side.Top, side.Bottom);
    return outline;
}

// Finds the picture's most frequent opaque colour and returns, for each column, the longest run of rows that have only
// this colour. All runs are empty if they would cover little of the picture.
inline std::vector<Span> CoreOf(const PictureView& picture, int columns, uint32_t& colour) {
    constexpr int RIM = 2;        // pixels at the edge of a run, which texture filtering mixes with other colours
    constexpr double WORTH = .15; // if the runs cover less than this share of the picture, they are not used
    std::map<uint32_t, int> counts;
    for (uint32_t pixel : picture.Pixels)
        if (pixel >> 24 == 255) ++counts[pixel];
    std::vector<Span> core(size_t(columns), {0, 0});
    if (counts.empty()) return core;
    colour = std::ranges::max_element(counts, {}, [](auto& entry) { return entry.second; })->first;
    for (int column = 0; column < columns; ++column) {
        int left = std::max(0, picture.Width * column / columns - RIM);
        int right = std::min(picture.Width, picture.Width * (column + 1) / columns + 1 + RIM);
        Span& longest = core[size_t(column)];
        for (int y = 0, start = 0; y <= picture.Height; ++y) {
            bool goesOn = y < picture.Height;
            for (int x = left; x < right && goesOn; ++x) goesOn = picture.At(x, y) == colour;
            if (goesOn) continue;
            if (y - start - 2 * RIM > longest.Bottom - longest.Top) longest = {start + RIM, y - RIM};
            start = y + 1;
        }
    }
    return MeanHeight(core) < WORTH * picture.Height ? std::vector<Span>(size_t(columns), {0, 0}) : core;
}

inline std::string ShapeOf(const PictureView& picture, const double (&borders)[4], bool repeatsEdge) {
    std::ostringstream shape;
    if (std::any_of(std::begin(borders), std::end(borders), [](double border) { return border > 0; })) {
        if (!IsPlain(picture, borders)) return "any";
        return "plain" + Colour(picture.At(int(borders[0]), int(borders[3])));
    }
    if (auto rows = repeatsEdge ? RampOf(picture) : std::vector<int>(); !rows.empty()) {
        shape << "ramp";
        // The first and last colours are at the picture's edges, the others at the centres of their rows.
        for (int row : rows)
            shape << '\t'
                  << (row == 0                    ? 0
                      : row == picture.Height - 1 ? picture.Height
                                                  : row + .5)
                  << Colour(picture.At(0, row));
    } else if (auto outline = OutlineOf(picture); !outline.empty()) {
        constexpr double WORTH = .85; // maximum share of the picture that may still need blending
        uint32_t colour = 0;
        auto core = CoreOf(picture, int(outline.size()) - 1, colour);
        if (MeanHeight(outline) - MeanHeight(core) > WORTH * picture.Height) return "any";
        shape << "outline\t" << outline.size();
        for (Span side : outline) shape << '\t' << side.Top << '\t' << side.Bottom;
        for (int i = 0; i < 3; ++i) shape << '\t' << Channel(colour, i);
        for (Span part : core) shape << '\t' << part.Top << '\t' << part.Bottom;
    } else {
        return "any";
    }
    return shape.str();
}
