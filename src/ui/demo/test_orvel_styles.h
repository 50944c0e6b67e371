// The styles of all demo views. Plain colours show where each zone ends.
#pragma once

#include "ui/orvel_settings.h"

namespace tidewake {

struct TestOrvelStyles {
    static constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};
    static constexpr Color Yellow = OrvelSettings::ColorSuperFontTop;

    static const TestOrvelStyles& Get();
    static StyleRef LayoutBackground(Color color); // returns a style with this background and some padding
    static StyleRef Padded(float units);

    StyleRef Align(OrvelAlign align) const; // returns the style for centred widgets if this alignment has none

    StyleRef Default, Meters, TestView, TestBackground;
    StyleRef LayoutButton, Grid, FixedLayout, FlexibleLayout, SquareButton, BlackLayout, GrayLayout;
    StyleRef SmallPadding, MediumPadding, LargePadding, PaddedIcon;
    StyleRef Scroller, ScrollerItem, Viewport;

private:
    std::array<StyleRef, 10> _align; // indexed by OrvelAlign
};

}
