#pragma once

#include "ui/orvel_style.h"

namespace tidewake {

// Returns the direction of an alignment on each axis: -1 for left or bottom, 0 for the centre, 1 for right or top.
constexpr Vec2 SideOf(OrvelAlign align) {
    using enum OrvelAlign;
    switch (align) {
    case None:
    case Center: return {0, 0};
    case Left: return {-1, 0};
    case Right: return {1, 0};
    case Bottom: return {0, -1};
    case Top: return {0, 1};
    case TopLeft: return {-1, 1};
    case TopRight: return {1, 1};
    case BottomLeft: return {-1, -1};
    case BottomRight: return {1, -1};
    }
    return {0, 0};
}

}
