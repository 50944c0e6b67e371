// Whatever covers the sea also blocks all touches and keys: they neither steer the boat nor press buttons below.

#include "accounts_services/account/widget_player_info.h"
#include "app/session/client_context.h"
#include "economy/shop/shop_menu_controller.h"
#include "hud/chat/widget_emote_selector.h"
#include "protocol/activity_messages.h"
#include "rewards_inventory/level_up/level_up_menu_view.h"
#include "tests/game/angler.h"

namespace tidewake {
namespace {

struct OverlayTest : testing::Test {
    InProcessServer Server;
    ScriptedPlayer Player;
    Angler Fisher{Player};

    void SetUp() override {
        DeviceInput::MoveMouse({270, 480});
        ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin() && Fisher.TakeRewards());
    }

    GameMenuContext& Menus() { return Fisher.Menus(); }
    GameHudView& Hud() { return Menus().HudView(); }
    void ShowNewLevel() {
        GoodsItem coin = LootItem{LootID::Coin, 1};
        LevelUpMenuView::Show(Menus(), 2, coin, {}, [] { return false; }, [] {});
    }
    void Press(KeyCode key, double seconds = 0.1) {
        DeviceInput::PressKey(key, true);
        Player.Wait(seconds);
        DeviceInput::PressKey(key, false);
        Player.Wait(0.5);
    }
    bool MovesBoat(const std::function<void()>& act) {
        float x = Fisher.Boat().Position().X;
        act();
        return std::abs(Fisher.Boat().Position().X - x) > 0.05f;
    }
};

TEST_F(OverlayTest, TheBoatDoesNotMoveWhileSomethingCoversTheSea) {
    struct Cover {
        const char* Name;
        std::function<void()> Open;
        Vec2 Place; // a place on the cover without a button
    };
    const Cover covers[] = {
        {"the menu", [&] { Hud().HudMenu->Show(); }, {400, 60}},
        {"the chat", [&] { Hud().ChatWindow->SetVisible(true); }, {400, 700}},
        {"the shop", [&] { Menus().Shop().Show(ShopTab::Gear); }, {270, 880}},
        {"the level-up screen", [&] { ShowNewLevel(); }, {500, 60}},
    };
    auto toMiddle = [&] { return Fisher.Boat().Position().X > 0 ? KeyCode::Left : KeyCode::Right; };
    ASSERT_TRUE(MovesBoat([&] { Press(toMiddle(), 0.5); }));
    for (const Cover& cover : covers) {
        SCOPED_TRACE(std::string("Covered by ") + cover.Name);
        cover.Open();
        Player.Wait(1.5); // until the boat has stopped
        OrvelView* top = Menus().Canvas().Peek();
        EXPECT_FALSE(MovesBoat([&] {
            DeviceInput::MoveTouch(1, cover.Place);
            Player.Wait(0.5);
            DeviceInput::EndTouch(1);
            Player.Wait(0.5);
        }));
        EXPECT_FALSE(MovesBoat([&] { Press(toMiddle(), 0.5); }));
        EXPECT_TRUE(Fisher.IsOnTop(*top) && !Fisher.IsAtSea());
        if (top != &Hud()) Menus().Canvas().Close(*top);
        Hud().BringToFront();
        Fisher.Dismiss();
        ASSERT_TRUE(Fisher.IsAtSea());
    }
}

TEST_F(OverlayTest, ACastDelayedByABaitChangeIsCancelledWhenAMenuOpens) {
    auto swipe = [&] {
        Fisher.Boat().ExpectHook(0); // for three seconds, casts now wait for a new hook, which never comes
        Player.Swipe({200, 340}, {400, 500});
        Player.Wait(2);
    };
    swipe();
    Hud().HudMenu->Show();
    Player.Wait(4);
    EXPECT_EQ(Fisher.Casts, 0);
    Fisher.Dismiss();
    swipe();
    Fisher.Boat().ExpectHook(0);
    Player.Wait(4);
    EXPECT_EQ(Fisher.Casts, 0);
    swipe();
    EXPECT_TRUE(Player.WaitFor([&] { return Fisher.Casts == 1; }, 2));
}

TEST_F(OverlayTest, WaitingPopupsDoNotOpenOnceACastHasBegun) {
    for (bool isFirst : {true, false}) {
        bool isOpen = false;
        auto open = [&] {
            Menus().DoWhenReady([&] {
                isOpen = true;
                Hud().HudMenu->Show();
            });
        };
        DeviceInput::MoveTouch(1, {200, 340});
        if (isFirst) open(); // during the swipe, otherwise right after it
        Player.Wait(0.15);
        DeviceInput::MoveTouch(1, {400, 500});
        Player.Wait(0.05);
        DeviceInput::EndTouch(1);
        if (!isFirst) open();
        Player.Wait(1);
        EXPECT_EQ(isOpen, isFirst);
        EXPECT_EQ(Fisher.Boat().IsLineOut(), !isFirst);
        Fisher.Dismiss();
    }
}

TEST_F(OverlayTest, ButtonsCoveredByTheChatWindowCannotBeTapped) {
    Hud().ChatWindow->SetVisible(true);
    Player.Wait(0.5);
    for (OrvelWidget* below : std::initializer_list<OrvelWidget*>{Hud().PauseButton, Hud().FishbookButton,
                                                                  Hud().PlayerInfo->Button, Hud().KitButton}) {
        Fisher.Tap(*below);
        Player.Wait(0.5);
        EXPECT_TRUE(Fisher.IsOnTop(Hud()) && Hud().ChatWindow->IsVisible() && !Hud().IsPauseMenuVisible());
    }
    Press(KeyCode::Escape);
    EXPECT_TRUE(Fisher.IsAtSea());
}

TEST_F(OverlayTest, EscapeClosesTheMenuAfterAPopupOverItHasClosed) {
    auto* words = Player.Own().GetBelow<WidgetEmoteSelector>();
    words->Show();
    Player.Wait(0.5);
    Fisher.Tap(*Hud().PauseButton);
    Player.Wait(0.5);
    ShowNewLevel();
    ASSERT_TRUE(Player.WaitFor([&] { return Fisher.FindLabel("txt_levelUpMenuInstruction"); }));
    Player.Wait(0.5);
    Fisher.Tap(*Menus().Canvas().Peek()->Object().GetBelow<OrvelButton>());
    ASSERT_TRUE(Player.Tap("OK"));
    Player.Wait(0.5);
    ASSERT_TRUE(Hud().IsPauseMenuVisible());
    EXPECT_GT(Hud().PlayerInfo->Object().WorldPosition().Z, Hud().HudMenu->Object().WorldPosition().Z);
    Press(KeyCode::Escape);
    EXPECT_TRUE(Fisher.IsAtSea());
}

TEST_F(OverlayTest, EscapeClosesTheListOfBaitAmountsInsteadOfOpeningTheMenu) {
    uint16_t shrimp = CRC::CRC16("baitShrimp");
    Player.Game()->GameplayManager().PutOnBait(shrimp);
    ASSERT_TRUE(Player.WaitFor([&] { return Fisher.Boat().Hook()->Bait().HashedId() == shrimp; }, 5));
    Player.Wait(0.5);
    ASSERT_TRUE(Player.Tap("X1") && Player.FindButton("X2"));
    Press(KeyCode::Escape);
    EXPECT_FALSE(Player.FindButton("X2") || Hud().Cover());
    Press(KeyCode::Escape);
    EXPECT_TRUE(Hud().Cover());
}

TEST_F(OverlayTest, AMissionToastDoesNotKeepTheMissionListFromClosing) {
    MissionManager& missions = Player.Game()->MissionManager();
    auto reach = [&](size_t index) {
        const Mission& mission = *missions.GetMissions()[index];
        missions.OnMissionStateUpdate(
            {.MissionsState = {{mission.Config.HashedID(), mission.RedeemedLevel, mission.GetNextTarget()}}});
        Player.Wait(1);
    };
    auto lists = [&] {
        return std::ranges::count_if(Menus().Canvas().Stack().Views(),
                                     [](OrvelView* view) { return dynamic_cast<MissionMenuView*>(view); });
    };
    reach(0);
    MissionMenuView::Show(Menus());
    reach(1);
    ASSERT_EQ(lists(), 1);
    OrvelButton* cross = nullptr; // the close button, which is above all others
    Menus().Canvas().Peek()->Object().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
        if (!cross || button.GetScreenPosition().Y > cross->GetScreenPosition().Y) cross = &button;
    });
    Fisher.Tap(*cross);
    Player.Wait(0.5);
    EXPECT_EQ(lists(), 0);
}

TEST_F(OverlayTest, KeysSteerEvenIfTheMouseIsOutsideTheWindow) {
    DeviceInput::MoveMouse({-200, 300});
    EXPECT_TRUE(MovesBoat([&] { Press(Fisher.Boat().Position().X > 0 ? KeyCode::Left : KeyCode::Right, 0.5); }));
}

}
}
