// The styles of all demo views. Plain colours show where each zone ends.
#pragma once

#include "ui/orvel_settings.h"

namespace tidewake {

struct TestOrvelStyles {
    static constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};
    static constexpr Color Yellow = OrvelSettings::ColorSuperFontTop;

    static const TestOrvelStyles& Get();
    static StyleRef LayoutBackground(Color color); // with half a layout unit of padding
    static StyleRef Padded(float units);

    StyleRef Align(OrvelAlign align) const; // centred if there is no style for this alignment

    StyleRef Default, Meters, TestView, TestBackground;
    StyleRef LayoutButton, Grid, FixedLayout, FlexibleLayout, SquareButton, BlackLayout, GrayLayout;
    StyleRef SmallPadding, MediumPadding, LargePadding, PaddedIcon;
    StyleRef Scroller, ScrollerItem, Viewport;

private:
    std::array<StyleRef, 10> _align; // by OrvelAlign
};

}
