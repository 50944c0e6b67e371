#include "ui/demo/test_orvel_styles.h"

namespace tidewake {

using S = TestOrvelStyles;
using Data = OrvelStyleData;
using State = OrvelWidgetState;

static StyleRef Style(std::function<OrvelStyle::Change> change) {
    return OrvelStyle::On(OrvelSettings::DefaultStyle(), std::move(change));
}

static StyleRef Filled(Color color, float padding = 0) {
    return Style([=](Data& data, const State&) {
        data.BackgroundRendererDescriptor = Plain(color);
        if (padding > 0) data.Padding = OrvelSpacingInfo(Fixed(padding));
    });
}

StyleRef TestOrvelStyles::LayoutBackground(Color color) { return Filled(color, 0.5f); }

StyleRef TestOrvelStyles::Padded(float units) {
    return Style([=](Data& data, const State&) { data.Padding = OrvelSpacingInfo(Fixed(units)); });
}

static StyleRef Aligned(OrvelAlign align) {
    return Style([=](Data& data, const State&) {
        data.Alignment = align;
        data.BackgroundRendererDescriptor = Plain(S::Blue);
        data.Padding = OrvelSpacingInfo(Fixed(1));
    });
}

static StyleRef Sliced(const char* path, Color color, float padding) {
    return Style([=](Data& data, const State&) {
        data.BackgroundRendererDescriptor = Slice9(path, color);
        data.Padding = OrvelSpacingInfo(Fixed(padding));
    });
}

const TestOrvelStyles& TestOrvelStyles::Get() {
    static const TestOrvelStyles styles = [] {
        TestOrvelStyles s;
        s.Default = s.SquareButton = Style({});
        s.Meters = Style([](Data& data, const State&) {
            data.FillRendererDescriptor = Plain(S::Red);
            data.BackgroundRendererDescriptor = Plain(BLACK);
        });
        s.TestView = Filled(WHITE);
        s.TestBackground = Filled(S::Blue);
        s.LayoutButton = Filled(S::Blue, 1);
        s.Grid = s.MediumPadding = Padded(1);
        s.FixedLayout = LayoutBackground(S::Red);
        s.FlexibleLayout = LayoutBackground(S::Green);
        s.BlackLayout = LayoutBackground(BLACK);
        s.GrayLayout = LayoutBackground({0.5f, 0.5f, 0.5f, 1});
        s.SmallPadding = Padded(0.5f);
        s.LargePadding = Padded(2.5f);
        s.PaddedIcon = Style([](Data& data, const State&) { data.Padding = OrvelSpacingInfo(Fixed(5), Fixed(1)); });
        s.Scroller = Padded(0.1f);
        s.ScrollerItem = Sliced(OrvelSettings::Slice9Background, S::Blue, 1);
        s.Viewport = Sliced(OrvelSettings::Slice9Viewport, WHITE, 2);
        for (int i = int(OrvelAlign::Center); i <= int(OrvelAlign::BottomRight); ++i)
            s._align[size_t(i)] = Aligned(OrvelAlign(i));
        return s;
    }();
    return styles;
}

StyleRef TestOrvelStyles::Align(OrvelAlign align) const {
    StyleRef style = size_t(align) < _align.size() ? _align[size_t(align)] : nullptr;
    return style ? style : _align[size_t(OrvelAlign::Center)];
}

}
