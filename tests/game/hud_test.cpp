// HUD widgets, tested without a game.

#include "accounts_services/prompts/rating_prompt.h"
#include "engine/device/files.h"
#include "gamedata/bait_database.h"
#include "hud/widget_bait_button.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/plated_label.h"
#include "hud/widgets/widget_checkbox.h"
#include "hud/widgets/widget_popup.h"
#include "hud/widgets/widget_ticker.h"
#include "hud/widgets/widget_timer.h"
#include "tests/ui/ui_test.h"

namespace tidewake {
namespace {

struct HudTest : UiTest, Tracked {
    std::string Labels() { // the texts of all buttons, in the order of the scene tree
        std::string all;
        TestScene.Root().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
            if (button.Label()) all += button.Label()->GetText() + " ";
        });
        return all;
    }
    void Click(const std::string& label) {
        TestScene.Root().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
            if (button.Label() && button.Label()->GetText() == label) button.Trigger();
        });
        Frame();
    }
};

TEST_F(HudTest, TheButtonForSeveralBaitsPerCastIsHiddenForUnlimitedBait) {
    const BaitConfig shrimp{.Id = "baitShrimp"}, endless{.Id = "baitWorld0", .IsInfinite = true};
    auto& button = Push().Add(WidgetBaitButton::Create(true, 1));
    int chosen = 0;
    button.MultiplierSelectedEvent.Join(*this, [&](int multiplier) { chosen = multiplier; });
    EXPECT_EQ(Labels(), "");
    button.SetBait({shrimp.HashedId(), 20}, shrimp);
    EXPECT_EQ(Labels(), "X1 ");
    Click("X1");
    button.SetBait({shrimp.HashedId(), 19}, shrimp); // as after a cast: the choices stay open
    EXPECT_EQ(Labels(), "X1 X2 X5 X10 ");
    Click("X5");
    EXPECT_EQ(Labels(), "X5 ");
    EXPECT_EQ(chosen, 5);
    button.UpdateBaitMultiplier(2); // the server refused the change
    EXPECT_EQ(Labels(), "X2 ");
    button.SetBait({endless.HashedId(), 0}, endless);
    EXPECT_EQ(Labels(), "");
}

TEST_F(HudTest, PlayersAreAskedForARatingOnlyAfterSomeLevelsAndNotAgainTooSoon) {
    Preferences::DeleteKey("RateKit");
    auto ask = [&](int level) { // in a new session; returns the buttons that are offered
        RatingPrompt prompt;
        prompt.SetCustomEventCount(level);
        prompt.Show(Canvas, {"", "", "Rate", "Later", "Never"});
        std::string offered = Labels();
        Click("Later");
        return offered;
    };
    EXPECT_EQ(ask(RatingPrompt::MIN_EVENT_COUNT - 1), "");
    EXPECT_EQ(ask(RatingPrompt::MIN_EVENT_COUNT), "Never Later Rate ");
    EXPECT_EQ(ask(RatingPrompt::MIN_EVENT_COUNT), "");
    Preferences::SetString("RateKit", R"({"NotBefore":99999999999})"); // saved while the clock was wrong
    EXPECT_EQ(ask(RatingPrompt::MIN_EVENT_COUNT), "Never Later Rate ");
}

TEST_F(HudTest, APopupCanBeTouchedWhileItGrows) {
    int closed = 0;
    auto open = [&]() -> OrvelButton& {
        auto& popup = Push().Add(WidgetPopup::Create(Canvas, "Title", WidgetPopup::POPUP_SIZE_BIG));
        popup.AddCloseButton([&] { ++closed; });
        Frame(2);
        return *popup.Object().GetBelow<OrvelButton>();
    };
    OrvelButton& cross = open();
    Vec2 small = cross.GetScreenPosition();
    Frame(30);
    Vec2 home = cross.GetScreenPosition();
    EXPECT_GT((home - small).Length(), 10); // the close button moves outwards while the popup grows

    open();
    DeviceInput::MoveTouch(1, home);
    Frame(20);
    DeviceInput::EndTouch(1);
    Frame(2);
    EXPECT_EQ(closed, 1);
    constexpr float EDGE = 20; // pixels around the button, which sticks out of the window's corner
    for (Vec2 side : {Vec2{EDGE, 0}, Vec2{0, EDGE}, Vec2{EDGE, EDGE}, Vec2{-EDGE, EDGE}}) {
        DeviceInput::MoveTouch(1, home + side);
        Frame(2);
        DeviceInput::EndTouch(1);
        Frame(2);
    }
    EXPECT_EQ(closed, 5);
}

TEST_F(HudTest, TheBackgroundOfALabelStaysBehindItsTextWhenTheScreenIsRotated) {
    auto& label =
        OrvelUtil::Create<PlatedLabel>(MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Background)}));
    label.SetText("Hold to reel").SetAlignment(OrvelAlign::Bottom);
    Push().Add(label);
    Frame(3);
    Screen::Width = 360;
    Canvas.OnScreenSizeChanged();
    Frame(3);
    Bounds text = label.GetTextRenderer()->GetTextMesh().BoundsIn({});
    EXPECT_NEAR(label.Plate.Center().Y, text.Center().Y, 0.01f);
}

TEST_F(HudTest, ATickerScrollsOnlyIfItsTextIsTooLong) {
    auto& view = Push();
    auto& check = WidgetCheckbox::Create("Sounds");
    auto &shortTicker = WidgetTicker::Create(OrvelSettings::DefaultStyle()),
         &longTicker = WidgetTicker::Create(OrvelSettings::DefaultStyle());
    GameDateTime clock;
    auto& timer = WidgetTimer::Create(OrvelSettings::DefaultStyle(), clock);
    view.Add(Column(check, shortTicker, longTicker, timer));
    shortTicker.SetText("Short");
    std::string line = "It has to run, ";
    for (int i = 0; i < 5; ++i) line += line;
    longTicker.SetText(line);
    std::string toggles;
    check.ToggleEvent.Join(*this, [&](bool on) { toggles += on ? "on " : "off "; });
    Frame(3);
    check.Trigger();
    check.Trigger();
    EXPECT_EQ(toggles, "on off ");
    EXPECT_FALSE(shortTicker.IsScrolling());
    EXPECT_TRUE(longTicker.IsScrolling());
    timer.SetTargetDate(clock.UtcNow(), "Open!");
    Frame(2);
    EXPECT_EQ(timer.Object().GetBelow<OrvelLabel>()->GetText(), "Open!");
}

}
}
