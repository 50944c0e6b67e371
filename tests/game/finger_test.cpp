// Touches at sea. A popup can cover the game at any moment: a finger that is down must then stop steering and reeling.

#include "app/shell/system_context.h"
#include "economy/activities/activity_details_popup.h"
#include "economy/activities/activity_widgets.h"
#include "fishing/boat/boat_input_controller.h"
#include "hud/boat_hud.h"
#include "hud/chat/widget_emote_selector.h"
#include "hud/widgets/popups.h"
#include "tests/game/angler.h"

namespace tidewake {
namespace {

struct FingerTest : testing::Test {
    InProcessServer Server;
    ScriptedPlayer Player;
    Angler Fisher{Player};

    BoatEntity& Boat() { return Fisher.Boat(); }
    bool IsReeling() { return Boat().Object().GetBelow<BoatInputController>()->IsReeling(); }
    bool IsIdle() { return Boat().Hook() && Boat().SM().IsIn(BoatStates::Idle); }
    bool Hold(Vec2 place) {
        DeviceInput::MoveTouch(1, place);
        Player.Wait(0.2);
        return true;
    }
    bool ReelIn() {
        return Fisher.WaitAtSea([&] { return IsIdle() || Boat().SM().IsIn(BoatStates::PostCollect); }, true) &&
               Player.WaitFor([&] { return IsIdle(); });
    }
    bool Swipe() {
        if (!Fisher.WaitAtSea([&] { return IsIdle() && Fisher.IsAtSea(); })) return false;
        Player.Swipe({200, 340}, {400, 500});
        return true;
    }
    bool Cast() {
        return Swipe() && Player.WaitFor([&] { return Boat().Hook() && Boat().Hook()->IsCasted(); }, 5);
    }
    bool IsHookInWater() { return Boat().Hook() && Boat().Hook()->IsInWater(); }
};

TEST_F(FingerTest, StopsSteeringAndReelingWhenSomethingCoversTheGame) {
    constexpr Vec2 BESIDE{500, 600}, MIDDLE{270, 250};
    struct Stage {
        const char* Name;
        std::function<bool()> Reach; // brings the game to this stage, with a finger still down
    };
    const Stage stages[] = {
        {"the finger steers the boat", [&] { return Hold(BESIDE); }},
        {"a swipe has begun",
         [&] {
             for (float x : {200, 215, 230}) DeviceInput::MoveTouch(1, {x, 500}), Player.Frame();
             return true;
         }},
        {"the hook flies", [&] { return Cast() && Hold(MIDDLE); }},
        {"an empty hook is reeled in",
         [&] { return Cast() && Player.WaitFor([&] { return IsHookInWater(); }, 10) && Hold(MIDDLE) && IsReeling(); }},
        {"a fish is on the hook", [&] { return Fisher.WaitForBite() && Hold(MIDDLE) && IsReeling(); }},
    };
    ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin() && Fisher.TakeRewards());
    OrvelCanvas& above = Player.TestScene().Root().GetBelow<SystemContext>()->Canvas();
    for (const Stage& stage : stages) {
        SCOPED_TRACE(std::string("When the game is covered, ") + stage.Name);
        ASSERT_TRUE(stage.Reach());
        auto& cover = BlockingView::Create(above, "A wait");
        above.Push(cover);
        Player.Wait(0.2);
        EXPECT_FALSE(IsReeling() || Boat().IsReeling());
        DeviceInput::EndTouch(1);
        Player.Wait(1); // until the boat has stopped
        float x = Boat().Position().X;
        Player.Wait(0.5);
        EXPECT_NEAR(Boat().Position().X, x, 0.05f);
        above.Close(cover);
        Player.Wait(0.2);
        EXPECT_FALSE(IsReeling() || Boat().IsReeling());

        ASSERT_TRUE(ReelIn()); // if the line is out
        ASSERT_TRUE(Fisher.TakeRewards());
        x = Boat().Position().X;
        float side = x > 0 ? 120 : 420;
        Hold({side, 600});
        Player.Wait(0.8);
        DeviceInput::EndTouch(1);
        EXPECT_GT((Boat().Position().X - x) * (side - 270), 0);
    }
}

TEST_F(FingerTest, ASecondFingerGoesOnReelingWhenTheFirstOneLifts) {
    ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin() && Fisher.TakeRewards() && Cast());
    ASSERT_TRUE(Hold({270, 250}) && IsReeling());
    DeviceInput::EndTouch(1);
    EXPECT_TRUE(Hold({300, 250}) && IsReeling());
    DeviceInput::MoveTouch(2, {270, 250}); // now the second finger comes down before the first one lifts
    Player.Wait(0.1);
    DeviceInput::EndTouch(1);
    Player.Wait(0.2);
    EXPECT_TRUE(IsReeling());
    ASSERT_TRUE(Player.WaitFor([&] { return !Boat().IsLineOut(); }));
    bool isEmpty = !Boat().HoldsFish();    // with a fish, the catch screen opens in place of the next cast
    DeviceInput::MoveTouch(1, {200, 340}); // begins the next cast
    Player.Wait(0.1);
    DeviceInput::EndTouch(2);
    Player.Swipe({200, 340}, {400, 500});
    EXPECT_TRUE(Player.WaitFor([&] { return Fisher.Casts == 2; }, 1) || !isEmpty);
    EXPECT_FALSE(IsReeling());
}

// A player who swipes and then holds must lose neither the cast nor the bait, however soon the second touch comes.
TEST_F(FingerTest, HoldingAFingerDownDuringACastStartsReelingAfterTheSplash) {
    ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin() && Fisher.TakeRewards());
    for (double pause : {0.02, 0.1, 0.18, 0.25, 0.32, 0.5}) { // seconds after the swipe; the hook flies off after 0.25
        SCOPED_TRACE("Second touch " + std::to_string(pause) + " s after the swipe");
        ASSERT_TRUE(Swipe());
        Player.Wait(pause);
        DeviceInput::MoveTouch(1, {270, 250});
        EXPECT_TRUE(Player.WaitFor([&] { return IsHookInWater(); }, 5));
        EXPECT_TRUE(Player.WaitFor([&] { return Boat().IsReeling(); }, 0.1));
        ASSERT_TRUE(ReelIn());
        Player.Wait(1); // the catch screen opens after a moment
        ASSERT_TRUE(Fisher.TakeRewards());
    }
}

// Players who lift the finger a little early think that the hook has already reached the boat.
TEST_F(FingerTest, AHookAboveTheWaterIsReeledInEvenWithoutAFinger) {
    ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin() && Fisher.TakeRewards());
    for (float height : {0.f, 1.f, 2.f}) { // world units
        SCOPED_TRACE("Released " + std::to_string(height) + " units above the water");
        do { // repeat if a fish bites first
            ASSERT_TRUE(ReelIn());
            Player.Wait(1); // until the catch screen opens
            ASSERT_TRUE(Fisher.TakeRewards() && Cast() && Player.WaitFor([&] { return IsHookInWater(); }, 5));
            auto isOut = [&] { return Boat().HoldsFish() || Boat().Hook()->Position().Y > height; };
            ASSERT_TRUE(Fisher.WaitAtSea(isOut, true));
        } while (Boat().HoldsFish());
        EXPECT_TRUE(Player.WaitFor([&] { return IsIdle() || Boat().HoldsFish(); }, 2));
    }
}

// A button over the player's own boat opens the quick chat. While a fish is on the hook, a finger on this button reels
// instead.
TEST_F(FingerTest, TheChatButtonOpensTheChatButReelsDuringAFight) {
    ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin() && Fisher.TakeRewards());
    BoatHudView* own = nullptr;
    Player.Own().ForEachBelow<BoatHudView>([&](BoatHudView& view) {
        if (view.IsOwn()) own = &view;
    });
    auto& words = *own->Object().GetBelow<WidgetEmoteSelector>();
    auto head = [&] { return Fisher.Menus().Canvas().Camera().Camera().WorldToScreen(own->Button().Center()); };
    ASSERT_TRUE(Cast() && Player.WaitFor([&] { return IsHookInWater(); }, 5) && Hold(head()));
    EXPECT_FALSE(IsReeling());
    DeviceInput::EndTouch(1);
    Player.Wait(0.5);
    EXPECT_TRUE(words.IsOpen() || Boat().HoldsFish()); // a bite closes the quick chat
    words.Hide();

    auto isInSight = [&] { return head().X > 20 && head().X < 520; };
    do ASSERT_TRUE(Fisher.WaitForBite() && Fisher.WaitAtSea([&] { return !Boat().HoldsFish() || isInSight(); }, true));
    while (!Boat().HoldsFish()); // again if the fish got away
    Hold(head());
    EXPECT_TRUE(IsReeling());
    DeviceInput::EndTouch(1);
    Player.Wait(0.5);
    EXPECT_FALSE(words.IsOpen());
}

TEST_F(FingerTest, TappingAButtonReelsInsteadOfOpeningAScreenWhileAFishIsOnTheHook) {
    ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin() && Fisher.TakeRewards());
    GameHudView& hud = Fisher.Menus().HudView();
    OrvelPivot& strip = *hud.ActivityPivot;
    auto isOpen = [&] { return dynamic_cast<ActivityDetailsPopup*>(Fisher.Menus().Canvas().Peek()) != nullptr; };
    auto panel = [&] { // the panel of the current contest, or null
        ActivityPanelView* shown = nullptr;
        strip.Object().ForEachBelow<ActivityPanelView>([&](auto& one) {
            if (one.IsVisible() && strip.GetOffset() == Vec3{}) shown = &one;
        });
        return shown;
    };
    for (OrvelButton* button : {static_cast<OrvelButton*>(nullptr), hud.FeedbackButton, hud.KitButton}) {
        do { // repeat if the fish got away, because the tap must come during a fight
            if (!Fisher.IsAtSea()) Fisher.Dismiss();
            do ASSERT_TRUE(Fisher.WaitAtSea(panel, false, 600) && Fisher.WaitForBite());
            while (!panel()); // again if the contest has ended by then
            Fisher.Tap(button ? static_cast<OrvelWidget&>(*button) : *panel());
            Player.Wait(0.5);
        } while (!Boat().Hook() || Boat().Hook()->IsAvailable());
        EXPECT_TRUE(Fisher.IsAtSea());
    }
    ASSERT_TRUE(ReelIn());
    Player.Wait(1); // the catch screen opens after a moment
    ASSERT_TRUE(Fisher.TakeRewards() && Fisher.WaitAtSea(panel, false, 600));
    Fisher.Tap(*panel());
    EXPECT_TRUE(Player.WaitFor(isOpen, 5)) << "Open view: " << Fisher.Menus().Canvas().Peek()->TypeName();
}

}
}
