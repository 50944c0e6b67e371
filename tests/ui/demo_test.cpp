// Uses every view of the demo by touch, on a small upright screen and on a large wide one.

#include "tests/ui/ui_test.h"
#include "ui/demo/test_orvel_view_basic.h"
#include "ui/demo/test_serialization.h"
#include "ui/demo/ui_demo.h"
#include "ui/orvel_button.h"
#include "ui/orvel_meter.h"
#include "ui/orvel_scroller.h"

namespace tidewake {
namespace {

struct DemoTest : testing::TestWithParam<Vec2> {
    DemoTest() {
        Screen::Width = int(GetParam().X);
        Screen::Height = int(GetParam().Y);
        DeviceInput::Reset();
        OpenUiDemo(TestScene);
        Frame(3);
    }
    void Frame(int count = 1) {
        for (int i = 0; i < count; ++i) {
            DeviceInput::Advance();
            TestScene.RunFrame(1 / 60.0);
        }
    }
    // Returns the visible labels with this text, in the order of the tree.
    std::vector<OrvelLabel*> Labels(std::string_view text) {
        std::vector<OrvelLabel*> labels;
        TestScene.Root().ForEachBelow<OrvelLabel>([&](OrvelLabel& label) {
            if (label.IsVisible() && label.GetText() == text) labels.push_back(&label);
        });
        return labels;
    }
    int Count(std::string_view text) { return int(Labels(text).size()); }
    void Tap(std::string_view text, size_t number = 0) {
        auto labels = Labels(text);
        ASSERT_GT(labels.size(), number) << "Missing label: " << text;
        DeviceInput::MoveTouch(1, labels[number]->GetScreenPosition());
        Frame(2);
        DeviceInput::EndTouch(1);
        Frame(3);
    }
    void Escape() {
        DeviceInput::PressKey(KeyCode::Escape, true);
        Frame();
        DeviceInput::PressKey(KeyCode::Escape, false);
        Frame(2);
        EXPECT_EQ(Count("Spacing"), 1) << "The menu does not come back";
    }

    LogCapture Log;
    Scene TestScene;
};

TEST_P(DemoTest, EveryViewOpensRespondsAndCloses) {
    Tap("Align");
    EXPECT_EQ(Count("Spacing"), 0); // the menu is hidden
    float before = Labels("Test")[0]->GetTextBounds().Center().X;
    Tap("Top Left");
    EXPECT_LT(Labels("Test")[0]->GetTextBounds().Center().X, before - 2);
    Escape();

    Tap("Layout");
    EXPECT_EQ(Count("Fix\n10f"), 3);
    for (int i = 0; i < 6; ++i) Tap("+", 0);
    EXPECT_EQ(Count("Fix\n14f"), 3); // 15 is refused
    Tap("+", 1);
    Tap("-", 1);
    EXPECT_EQ(Count("Mass\n4f"), 3);
    Escape();

    Tap("Scrollers");
    std::vector<OrvelScroller*> lists;
    TestScene.Root().ForEachBelow<OrvelScroller>([&](OrvelScroller& list) { lists.push_back(&list); });
    ASSERT_EQ(lists.size(), 2u);
    Tap("Remove first entry");
    Tap("Add last entry");
    EXPECT_EQ(Count("Label #1") + Count("Label #51"), 2);
    Tap("Go to 32");
    float far = lists[0]->ScrollRatio();
    EXPECT_NEAR(far, 31 / 46.5f, 0.01); // 3.5 of the 50 entries are visible
    Tap("Slide to 21");
    Frame(5);
    EXPECT_LT(lists[0]->ScrollRatio(), far);
    Frame(30);
    EXPECT_NEAR(lists[1]->ScrollRatio(), 20 / 46.5f, 0.01);
    Escape();

    Tap("Meters");
    OrvelMeter* meter = TestScene.Root().GetBelow<OrvelMeter>();
    float least = 1, most = 0;
    for (int i = 0; i < 620; ++i) {
        Frame();
        least = std::min(least, meter->Ratio());
        most = std::max(most, meter->Ratio());
    }
    EXPECT_EQ(least, 0);
    EXPECT_EQ(most, 1);
    Escape();

    Tap("Sprites");
    auto* sprite = TestScene.Root().GetBelow<OrvelSpriteRenderer>();
    float small = BoundsBelow(sprite->Object()).Size().X;
    Tap("Full Ratio");
    EXPECT_GT(BoundsBelow(sprite->Object()).Size().X, 2 * small);
    Escape();

    Tap("Dynamic Grids");
    Tap("Remove Item"); // while the grids are still empty
    for (int i = 0; i < 4; ++i) Tap("Add Item");
    EXPECT_EQ(Count("3"), 2);
    for (int i = 0; i < 5; ++i) Tap("Remove Item");
    EXPECT_EQ(Count("0") + Count("1") + Count("2") + Count("3"), 0);
    Escape();

    Tap("Spacing");
    EXPECT_EQ(Count("2.0f"), 8);
    Tap("+", 0);
    EXPECT_EQ(Count("2.0f"), 7);
    EXPECT_EQ(Count("2.1f"), 1);
    Tap("Fixed", 0);
    EXPECT_EQ(Count("20%"), 1);
    EXPECT_EQ(Count("Fluid"), 1);
    Escape();

    // The only warning is that the demo has created an input handler without an input manager.
    EXPECT_EQ(Log.Count(LogLevel::Warning), 1) << Log.Text();
}

INSTANTIATE_TEST_SUITE_P(Screens, DemoTest, testing::Values(Vec2{360, 640}, Vec2{1920, 1080}));

TEST_F(UiTest, SiblingsShareTheSpaceOfARemovedWidget) {
    auto& view = TestOrvelViewBasic::Create(Canvas);
    Canvas.Push(view);
    Frame(2);
    const auto& bands = view.GetChilds()[0]->GetChilds();
    EXPECT_NEAR(bands[0]->ZoneHeight(), 32 / 3.f, 1e-3);
    Frame(70);
    ASSERT_EQ(bands.size(), 2u);
    EXPECT_EQ(bands[0]->ZoneHeight(), 16);
    EXPECT_TRUE(Log.Has("PHASE 3"));
}

TEST_F(UiTest, ObjectsAreUnchangedAfterTheyAreWrittenToJsonAndReadBack) {
    NewChild<TestSerialization>(TestScene.Root());
    NewChild<JsonTest>(TestScene.Root());
    Frame();
    std::string same = R"(True - 3 - 3 - 3 - Serialize Test - List item - [{"_caption":"Dictionary Entry"}])";
    EXPECT_TRUE(Log.Has("Serialized : " + same)) << Log.Text();
    EXPECT_TRUE(Log.Has("Deserialized : " + same));
    EXPECT_TRUE(
        Log.Has(R"(final json is {"groups":[{"id":"div1","staff":[{"id":"emp1","name":"Alpha","salary":1000},)"));
}
}
}
