// A test fixture with a canvas on a screen of 960 x 640 pixels, which shows 48 x 32 world units. A layout unit is two
// thirds of a world unit.
#pragma once

#include "engine/log.h"
#include "engine/render/screen.h"
#include "ui/orvel_view.h"

#include <gtest/gtest.h>

namespace tidewake {

struct UiTest : testing::Test {
    UiTest() : Canvas(NewChild<OrvelCanvas>(TestScene.Root()).Setup()) {
        Screen::Width = 960;
        Screen::Height = 640;
        Screen::Dpi = 0;
        Canvas.OnScreenSizeChanged();
        DeviceInput::Reset();
        Frame(3);
    }
    void Frame(int count = 1, double step = 1 / 60.0) {
        for (int i = 0; i < count; ++i) {
            DeviceInput::Advance();
            TestScene.RunFrame(step);
        }
    }
    template<class T = OrvelView> T& Push() {
        auto& view = OrvelView::Create<T>(Canvas);
        Canvas.Push(view);
        return view;
    }

    LogCapture Log;
    Scene TestScene;
    OrvelCanvas& Canvas;
};

}
