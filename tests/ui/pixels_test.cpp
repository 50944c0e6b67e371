// Tests what is visible on the screen: which widgets cover others, and what viewports clip.

#include "engine/render/graphics.h"
#include "engine/render/window.h"
#include "tests/ui/ui_test.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_text_field.h"
#include "ui/orvel_viewport.h"

namespace tidewake {
namespace {

struct PixelTest : UiTest {
    static void SetUpTestSuite() { Shown() = Window::Open("test", 960, 640); }
    static void TearDownTestSuite() { Shown().reset(); }
    static std::unique_ptr<Window>& Shown() {
        static std::unique_ptr<Window> window;
        return window;
    }

    static StyleRef Filled(Color color) {
        return OrvelStyle::On(OrvelSettings::DefaultStyle(), [=](OrvelStyleData& data, const OrvelWidgetState&) {
            data.BackgroundRendererDescriptor = Plain(color);
        });
    }

    // Returns a letter for the colour at each place: w(hite), r(ed), g(reen), b(lue), or a dot if it is dark. Places
    // are in world units from the centre of the screen; a unit is 20 pixels.
    std::string Look(std::initializer_list<Vec2> places) {
        Frame(2);
        auto pixels = Graphics::CaptureScreen();
        std::string letters;
        for (Vec2 place : places) {
            const uint8_t* p = &pixels[size_t((320 - int(place.Y * 20)) * 960 + 480 + int(place.X * 20)) * 4];
            letters += p[0] > 200 && p[1] > 200 ? 'w' : p[0] > 200 ? 'r' : p[1] > 200 ? 'g' : p[2] > 200 ? 'b' : '.';
        }
        return letters;
    }

    StyleRef Red = Filled({1, 0, 0, 1}), Green = Filled({0, 1, 0, 1}), Blue = Filled({0, 0, 1, 1});
};

TEST_F(PixelTest, ViewportsClipTheirContent) {
    // The left half shows two rows of a list. Later, the first row gets a viewport of its own.
    auto& row = Push().Add(OrvelLayout::Create(OrvelDirection::Horizontal));
    auto& viewport = row.Add(OrvelViewport::Create());
    row.Add(OrvelSpacer::Create());
    auto& list = viewport.Add(OrvelScroller::Create(OrvelDirection::Vertical, 2));
    auto& first = list.Add(OrvelSpacer::Create(Red));
    auto& second = list.Add(OrvelSpacer::Create(Green));
    list.Add(OrvelSpacer::Create(Blue));
    // The second row reaches 30 layout units (20 world units) beyond the list.
    second.SetMargin(OrvelSpacingInfo(Fixed(0), Fixed(0), Fixed(0), Fixed(-30)));
    EXPECT_EQ(Look({{-12, 8}, {-12, -8}, {5, -8}}), "rg.");

    auto& inner = first.Add(OrvelViewport::Create());
    inner.SetMargin(Fixed(6));
    // The blue widget is 30 layout units (20 world units) too large on every side.
    inner.Add(OrvelSpacer::Create(Blue)).SetMargin(Fixed(-30));
    EXPECT_EQ(inner.GetMaskId(), viewport.GetMaskId() + 1);
    EXPECT_EQ(Look({{-12, 8}, {-12, 14}, {-22, 8}, {5, 8}}), "brr.");

    list.ScrollToRatio(1, 0); // scrolls the first row out of sight, with the inner viewport
    EXPECT_EQ(Look({{-12, 8}, {-12, -8}}), "gb");
    viewport.SetVisible(false);
    EXPECT_EQ(Look({{-12, 8}, {-12, -8}}), "..");
}

TEST_F(PixelTest, AViewportThatClipsItsContentStillShowsItsBackground) {
    Push().Add(OrvelViewport::Create(OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, auto&) {
        data.BackgroundRendererDescriptor = Slice9("Background/Slice9MeterBasePrefab", {1, 0, 0, 1});
    })));
    EXPECT_EQ(Look({{0, 0}}), "r");
}

TEST_F(PixelTest, AWidgetMovedToAnotherLayerIsNoLongerClippedByItsViewport) {
    Canvas.Camera().Camera().LayerMask = ~0u;
    auto& row = Push().Add(OrvelLayout::Create(OrvelDirection::Horizontal));
    auto& list = row.Add(OrvelViewport::Create());
    row.Add(OrvelSpacer::Create());
    auto& lifted = list.Add(OrvelSpacer::Create());
    // The red widget reaches 30 layout units (20 world units) beyond the list.
    lifted.Add(OrvelSpacer::Create(Red)).SetMargin(Fixed(-30));
    EXPECT_EQ(Look({{-12, 8}, {5, 8}}), "r.");
    lifted.SetLayer(int(OrvelSettings::UILayer::GUIFishingPicture));
    EXPECT_EQ(Look({{-12, 8}, {5, 8}}), "rr");
    // On its old layer, the widget is clipped again, even if its style changes in the same frame.
    lifted.SetLayer(int(OrvelSettings::UILayer::GUI)).SetSelected(true);
    EXPECT_EQ(Look({{-12, 8}, {5, 8}}), "r.");
}

TEST_F(PixelTest, TheTopViewCoversDeeplyNestedWidgetsBelow) {
    OrvelWidget* at = &Push();
    for (int i = 0; i < 20; ++i) at = &at->Add(OrvelSpacer::Create(i % 2 ? Red : Green));
    EXPECT_EQ(Look({{0, 0}}), "r");
    auto& top = Push();
    top.Add(OrvelSpacer::Create(Blue)).SetMargin(Fluid(0.25f));
    EXPECT_EQ(Look({{0, 0}, {-20, 0}}), "br");
    Canvas.Pop();
    EXPECT_EQ(Look({{0, 0}}), "r");
}

TEST_F(PixelTest, TheScreenDoesNotFlickerWhenAWidgetIsReplaced) {
    auto& place = Push().Add(OrvelSpacer::Create());
    place.Add(OrvelSpacer::Create(Red));
    EXPECT_EQ(Look({{0, 0}}), "r");
    auto shown = Graphics::CaptureScreen();
    auto replace = [&](auto way) {
        way();
        for (int i = 0; i < 3; ++i) {
            Frame();
            EXPECT_EQ(Graphics::CaptureScreen(), shown)
                << "The picture differs in frame " << i << " after the replacement";
        }
    };
    replace([&] { place.Clear().Add(OrvelSpacer::Create(Red)); });
    replace([&] {
        place.GetChilds().front()->Destroy();
        place.Add(OrvelSpacer::Create(Red));
    });
    place.Clear();
    EXPECT_EQ(Look({{0, 0}}), ".");
}

TEST_F(PixelTest, ATextFieldShowsACursorAndAcceptsPastedText) {
    auto& field = Push().Add(OrvelTextField::Create(""));
    Frame(2);
    auto idle = Graphics::CaptureScreen();
    field.ShowKeyboard();
    Frame(3);
    EXPECT_NE(Graphics::CaptureScreen(), idle);
    Frame(15); // the cursor blinks
    EXPECT_EQ(Graphics::CaptureScreen(), idle);

    DeviceInput::SetClipboard("two\nlines and many more\n");
    for (bool down : {true, false}) { // pressed and released within a frame
        DeviceInput::PressKey(KeyCode::LeftControl, down);
        DeviceInput::PressKey(KeyCode::V, down);
    }
    Frame();
    EXPECT_EQ(field.GetText(), "two lines and many"); // cut to the field's maximum length
}
}
}
