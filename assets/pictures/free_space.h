// The free space on a texture page, into which pictures are packed: a list of the largest free rectangles, which can
// overlap.
#pragma once

#include <algorithm>
#include <climits>
#include <optional>
#include <vector>

struct Area {
    int X = 0, Y = 0, Width = 0, Height = 0;

    bool Holds(const Area& other) const {
        return other.X >= X && other.Y >= Y && other.X + other.Width <= X + Width &&
               other.Y + other.Height <= Y + Height;
    }
    bool Meets(const Area& other) const {
        return other.X < X + Width && other.X + other.Width > X && other.Y < Y + Height && other.Y + other.Height > Y;
    }
};

class FreeSpace {
public:
    FreeSpace(int width, int height) : _free{{0, 0, width, height}} {}

    // Reserves space for a rectangle in the free area that fits it most closely: where the smaller of the remaining
    // width and the remaining height is least. Returns nullopt if the rectangle fits nowhere.
    std::optional<Area> Take(int width, int height) {
        Area best;
        int narrowest = INT_MAX;
        for (const Area& spot : _free)
            if (int strip = std::min(spot.Width - width, spot.Height - height); strip >= 0 && strip < narrowest) {
                best = {spot.X, spot.Y, width, height};
                narrowest = strip;
            }
        if (narrowest == INT_MAX) return std::nullopt;
        Remove(best);
        return best;
    }

private:
    void Remove(const Area& taken) {
        std::vector<Area> next;
        for (const Area& spot : _free) {
            if (!spot.Meets(taken)) {
                next.push_back(spot);
                continue;
            }
            int right = spot.X + spot.Width, bottom = spot.Y + spot.Height;
            int takenRight = taken.X + taken.Width, takenBottom = taken.Y + taken.Height;
            if (taken.X > spot.X) next.push_back({spot.X, spot.Y, taken.X - spot.X, spot.Height});
            if (takenRight < right) next.push_back({takenRight, spot.Y, right - takenRight, spot.Height});
            if (taken.Y > spot.Y) next.push_back({spot.X, spot.Y, spot.Width, taken.Y - spot.Y});
            if (takenBottom < bottom) next.push_back({spot.X, takenBottom, spot.Width, bottom - takenBottom});
        }
        _free.clear();
        for (size_t i = 0; i < next.size(); ++i) {
            bool held = false;
            for (size_t k = 0; k < next.size() && !held; ++k)
                held = k != i && next[k].Holds(next[i]) && (k < i || !next[i].Holds(next[k]));
            if (!held) _free.push_back(next[i]);
        }
    }

    std::vector<Area> _free;
};
