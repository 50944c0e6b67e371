// If players tap twice where one tap is enough, the second tap must not press anything that they had no time to see.

#include "accounts_services/account/user_account_menu.h"
#include "accounts_services/account/widget_player_info.h"
#include "economy/chests/chest_slots_controller.h"
#include "economy/goods/player_goods_manager.h"
#include "fishing/fish_book/player_fish_book.h"
#include "gamedata/game_databases.h"
#include "hud/stages/new_location_unlocked_view.h"
#include "hud/widget_hud_avatar_tray.h"
#include "protocol/chest_messages.h"
#include "rewards_inventory/fish_book/fish_book_menu_view.h"
#include "rewards_inventory/fish_book/fish_details_views.h"
#include "rewards_inventory/gear/choose_kit_type_menu_view.h"
#include "rewards_inventory/gear/kit_inventory_menu_view.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "rewards_inventory/rewards/widget_reward.h"
#include "tests/game/angler.h"
#include "tests/game/player_totals.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

struct DoubleTapTest : testing::Test {
    InProcessServer Server;
    ScriptedPlayer Player;
    Angler Fisher{Player};

    void SetUp() override {
        ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin());
        Player.End();
        PlayerTotals::Give(Server.Folder(), 10000);
        server::Store kept(Server.Folder() + "/server.db");
        for (const char* fish : {"fishGoldfish", "fishSardine", "fishFanGuppy"})
            kept.Change("INSERT INTO fish_book (uid, species, scale, count, level) "
                        "SELECT uid, ?, 1500000, 50, 0 FROM users",
                        {CRC::CRC16(fish)});
        for (int slot = 0; slot < SlotState::COUNT; ++slot)
            kept.Change(
                "INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) SELECT uid, ?, ?, ?, 0 FROM users",
                {slot, CRC::CRC16("chestRare"), int(SlotStatus::Unlocked)});
        kept.Change("INSERT INTO missions (uid, mission, day, redeemed, progress) SELECT uid, ?, 0, 0, 1000 FROM users",
                    {CRC::CRC16("missionOpenChest")});
        Player.Begin();
        ASSERT_TRUE(Fisher.Begin() && Fisher.TakeRewards());
        Player.Wait(1);
    }
    OrvelView* OnTop() { return Fisher.Menus().Canvas().Peek(); }
    GameHudView& Hud() { return Fisher.Menus().HudView(); }
    int64_t Coins() { return PlayerTotals::Kept(Server.Folder()).Coins; }
    void TapTwice(const OrvelWidget* widget, Vec2 fromMiddle = {}) {
        ASSERT_TRUE(widget);
        Vec2 place = widget->GetScreenPosition() + fromMiddle; // every tap hits this place, even if the widget is gone
        for (int i = 0; i < 2; ++i) Player.Tap(place);
        Player.Wait(0.5);
    }
    void Open(OrvelWidget& button) {
        Fisher.Tap(button);
        Player.Wait(0.5);
    }
};

// Chests that appeared later would push the other buttons to new places, under the player's finger.
TEST_F(DoubleTapTest, TheChestSlotsInTheHUDAppearNoLaterThanTheOtherButtons) {
    Player.End();
    Player.Begin();
    auto hasMissions = [&] { return Player.Game() && Player.Game()->MissionManager().GetRedeemableCount(); };
    ASSERT_TRUE(Player.WaitFor(hasMissions));
    EXPECT_FALSE(Player.Game()->Player().ChestSlotsManager().GetSlots().empty());
}

TEST_F(DoubleTapTest, ADoubleTapOnTheQuickUpgradeButtonLevelsUpOnlyOneFish) {
    int64_t coins = Coins();
    int cost = Server.Tables().FishUpgradeDB().GetConfig("fishGoldfish", Rarity::Common)->GetCost(0)->Amount;
    for (int fish = 1; fish <= 2; ++fish) { // the next fish's button takes the place of the first
        TapTwice(Fisher.FindLabel("txt_upgradeFishButtonQuickLink"));
        EXPECT_EQ(Coins(), coins - cost * fish);
    }
}

TEST_F(DoubleTapTest, ANewLevelUpButtonIgnoresTouchesAtFirst) { // it doesn't move other buttons, either
    Player.End();
    PlayerTotals::Give(Server.Folder(), 10);
    Player.Begin();
    ASSERT_TRUE(Fisher.Begin() && Fisher.TakeRewards());
    Player.Wait(1);
    auto offer = [&] { return Fisher.FindLabel("txt_upgradeFishButtonQuickLink"); };
    OrvelButton& missions = *Hud().DynamicHudButtons->Object().GetBelow<OrvelButton>();
    Vec2 place = missions.GetScreenPosition();
    ASSERT_FALSE(offer());
    Player.Game()->Player().GoodsManager().DoTransaction({}, GoodsItem(LootItem{LootID::Coin, 490}));
    Player.Wait(0.15);
    ASSERT_TRUE(offer());
    Fisher.Tap(*offer());
    EXPECT_TRUE(offer());
    EXPECT_EQ(missions.GetScreenPosition(), place);

    Screen::Width = Screen::Height * 3 / 4; // on a tablet, too, the button must be at the edge, where no cast begins
    Player.Wait(1);
    EXPECT_GT(offer()->GetScreenPosition().X, 0.9f * float(Screen::Width));
}

// A long touch is probably meant to steer the boat.
TEST_F(DoubleTapTest, TouchesOnTheQuickUpgradeButtonDoNotSteerAndOnlyShortOnesCostCoins) {
    int64_t coins = Coins();
    float from = Fisher.Boat().Position().X;
    for (double seconds : {1., 0.2}) {
        OrvelLabel* offer = Fisher.FindLabel("txt_upgradeFishButtonQuickLink");
        ASSERT_TRUE(offer);
        DeviceInput::MoveTouch(1, offer->GetScreenPosition());
        Player.Wait(seconds);
        DeviceInput::EndTouch(1);
        Player.Wait(0.5);
        EXPECT_NEAR(Fisher.Boat().Position().X, from, 0.1f);
        EXPECT_EQ(Coins() == coins, seconds == 1);
    }
}

TEST_F(DoubleTapTest, ADoubleTapInTheFishBookLevelsUpTheFishOnlyOnce) {
    Open(*Hud().FishbookButton);
    Open(*dynamic_cast<FishBookMenuView&>(*OnTop()).GetUpgradableFishWidget());
    auto& fish = dynamic_cast<FishBookUpgradeMenuView&>(*OnTop());
    for (int raised = 1; raised <= 2; ++raised) {
        int64_t coins = Coins();
        int price = Player.Game()->Player().FishBook().GetUpgradeCost(fish.Fish())->Amount;
        TapTwice(fish.UpgradeButton);
        EXPECT_EQ(Coins(), coins - price);
    }
}

TEST_F(DoubleTapTest, ADoubleTapUpgradesARodOnlyOnce) {
    Open(*Hud().KitButton);
    Open(*dynamic_cast<ChooseKitTypeMenuView&>(*OnTop()).GetGearButton(GoodsType::Rod));
    auto& rods = dynamic_cast<KitInventoryMenuView&>(*OnTop());
    const Kit& rod = *Player.Game()->KitManager().GetMyLoadout()->GetKit(GoodsType::Rod);
    for (int level = 2; level <= 3; ++level) {
        TapTwice(&rods.GetUpgradeButton());
        EXPECT_EQ(rod.GetLevel(), level);
    }
}

TEST_F(DoubleTapTest, EachTapOfADoubleTapClaimsOneMissionRewardIfSeveralAreReady) {
    MissionMenuView::Show(Fisher.Menus());
    Player.Wait(1);
    TapTwice(Fisher.FindLabel("txt_missionMenuRewardClaim"));
    EXPECT_EQ(Player.Game()->MissionManager().Get(CRC::CRC16("missionOpenChest"))->RedeemedLevel, 2);
}

TEST_F(DoubleTapTest, ClaimingAMissionRewardDoesNotMoveTheOtherMissionsInTheList) {
    Player.End();
    for (const char* mission : {"missionCatchFish", "missionCatchRare"})
        server::Store(Server.Folder() + "/server.db")
            .Change("INSERT INTO missions (uid, mission, day, redeemed, progress) "
                    "SELECT uid, ?, 0, 0, 10 FROM users WHERE true "
                    "ON CONFLICT DO UPDATE SET progress = excluded.progress",
                    {CRC::CRC16(mission)});
    Player.Begin();
    ASSERT_TRUE(Fisher.Begin() && Fisher.TakeRewards());
    MissionMenuView::Show(Fisher.Menus());
    Player.Wait(1);
    std::vector<OrvelLabel*> claims; // from top to bottom
    OnTop()->Object().ForEachBelow<OrvelLabel>([&](OrvelLabel& label) {
        if (label.GetText() == "txt_missionMenuRewardClaim") claims.push_back(&label);
    });
    ASSERT_EQ(claims.size(), 3u);
    Vec2 next = claims[1]->GetScreenPosition();
    Fisher.Tap(*claims[0]);
    Player.Wait(0.5);
    Player.Tap(next);
    EXPECT_EQ(Player.Game()->MissionManager().Get(CRC::CRC16("missionCatchRare"))->RedeemedLevel, 1);
}

TEST_F(DoubleTapTest, ADoubleTapOnTheFriendsButtonLeavesTheListOpen) {
    TapTwice(Hud().AvatarsTray->FriendButton);
    EXPECT_FALSE(Fisher.IsAtSea());
    Fisher.Dismiss();
    EXPECT_TRUE(Fisher.IsAtSea());
}

TEST_F(DoubleTapTest, ADoubleTapThatOpensTheLinkAccountPopupDoesNotConfirmIt) {
    server::Store kept(Server.Folder() + "/server.db");
    auto linked = [&] { return kept.Select("SELECT COUNT(*) FROM providers")[0].Number(0); };
    int64_t before = linked();
    Open(*Hud().PlayerInfo->Button);
    TapTwice(Player.FindButton("txt_userAccountLinkButton"));
    EXPECT_TRUE(dynamic_cast<UserAccountLinkPopup*>(OnTop())) << "Open view: " << OnTop()->TypeName();
    EXPECT_EQ(linked(), before);
}

TEST_F(DoubleTapTest, ADoubleTapOnACloseButtonOpensNoChestBelowIt) {
    Open(*Hud().PlayerInfo->Button);
    OrvelWidget* cross = nullptr; // the highest button without a text
    auto height = [](OrvelWidget& widget) { return widget.GetScreenPosition().Y; };
    OnTop()->Object().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
        if (!button.Label() && (!cross || height(button) > height(*cross))) cross = &button;
    });
    TapTwice(cross);
    EXPECT_TRUE(Fisher.IsAtSea());
    EXPECT_EQ(PlayerTotals::Kept(Server.Folder()).Chests, SlotState::COUNT);
}

TEST_F(DoubleTapTest, ADoubleTapOutsideTwoWindowsClosesOnlyOne) {
    Open(*Hud().KitButton);
    OrvelView* below = OnTop();
    Open(*dynamic_cast<ChooseKitTypeMenuView&>(*below).GetGearButton(GoodsType::Rod));
    TapTwice(Hud().PauseButton);
    EXPECT_EQ(OnTop(), below);
    TapTwice(Hud().PauseButton);
    EXPECT_TRUE(Fisher.IsAtSea()); // and the menu button below was not pressed

    const GameStageConfig* place = Player.Game()->Databases().GameStageDB().GetGameStageConfig("gameStageAdventure2");
    NewLocationUnlockedView::ShowWhenReady(Fisher.Menus(), *place);
    ASSERT_TRUE(Player.WaitFor([&] { return !Fisher.IsAtSea(); }, 2));
    Player.Wait(2);
    TapTwice(Hud().PauseButton);
    EXPECT_TRUE(Fisher.IsAtSea());
}

TEST_F(DoubleTapTest, ADoubleTapDoesNotSkipTheConfirmationForAChest) {
    GoodsItem chest(GoodsType::Chest, CRC::CRC16("chestRare"), 1);
    NetworkMessageChestSlotsStatusReply slots; // a chest was won while all slots are full
    slots.States.assign(SlotState::COUNT, {.Status = SlotStatus::Locked, .ChestHashedID = chest.ID});
    slots.OverflowChestHashedID = chest.ID;
    Player.Game()->Player().ChestSlotsManager().UpdateStatus(slots);
    auto& won = Hud().Add(WidgetGoodsHelper::CreateReward(Fisher.Menus(), chest));
    Player.TestScene().Root().GetBelow<ChestSlotsController>()->OnChestReceived(won);
    ASSERT_TRUE(Player.WaitFor([&] { return Fisher.FindLabel("txt_chestSlotFullMsg1"); }, 5));
    Player.Wait(1);
    TapTwice(Player.FindButton("txt_chestSlotOpenNow"), {0, 15}); // the confirmation also has a button at this place
    EXPECT_EQ(Fisher.Menus().Canvas().Stack().GetDepth(), 3)
        << "The confirmation must stay open above the popup about the won chest";
    Player.Tap("txt_chestSlotOpenNow");
    EXPECT_TRUE(Fisher.IsAtSea());
}

}
}
