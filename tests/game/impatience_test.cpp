// Players who keep tapping, and popups that want to open while something else is open.

#include "economy/chests/chest_slots_controller.h"
#include "economy/shop/shop_menu_controller.h"
#include "economy/shop/shop_widgets.h"
#include "engine/device/files.h"
#include "gamedata/game_databases.h"
#include "protocol/chest_messages.h"
#include "rewards_inventory/bait/inventory_goods_view.h"
#include "rewards_inventory/gear/choose_kit_type_menu_view.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "rewards_inventory/rewards/reward_menu_view.h"
#include "rewards_inventory/rewards/widget_reward.h"
#include "tests/game/angler.h"
#include "tests/game/player_totals.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

// The player is on a stage with chests and offers, and has plenty of money.
struct ImpatientTest : testing::Test {
    InProcessServer Server;
    ScriptedPlayer Player;
    Angler Fisher{Player};

    void SetUp() override {
        ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin());
        Player.End();
        Preferences::DeleteKey("PromoProfiles");
        PlayerTotals::Give(Server.Folder(), 100000);
        server::Store(Server.Folder() + "/server.db")
            .Change("UPDATE users SET xp = ?, last_stage = 'gameStageAdventure1'", // one XP short of a new level
                    {Server.Tables().PlayerLevelDB().GetLevelXPNeeded("adventure", 11) - 1});
        Player.Begin();
    }
    OrvelCanvas& Canvas() { return Fisher.Menus().Canvas(); }
    int64_t Coins() { return PlayerTotals::Shown(*Player.Game()).Coins; }
    template<class T> bool WaitForView() { // waits for this view, and closes rewards that come first
        return Player.WaitFor(
            [&] {
                if (dynamic_cast<RewardMenuView*>(Canvas().Peek())) Canvas().Pop();
                return dynamic_cast<T*>(Canvas().Peek());
            },
            10);
    }
    void TapOften(OrvelWidget& widget) {
        Vec2 place = widget.GetScreenPosition(); // every tap hits this place, even if the widget is gone
        for (int i = 0; i < 8; ++i) Player.Tap(place);
    }
};

TEST_F(ImpatientTest, TappingAgainAndAgainBuysOnlyOnce) {
    ASSERT_TRUE(Fisher.Begin() && WaitForView<BaitOfferPopup>());
    auto& offer = *Canvas().Peek()->Object().GetBelow<WidgetShopSectionItem>();
    auto cash = [&] { return PlayerTotals::Shown(*Player.Game()).Cash; };
    int64_t before = cash();
    Player.Frame(1);   // a slow frame: the player hasn't seen the offer yet
    Fisher.Tap(offer); // the player wanted to steer, not to buy
    EXPECT_EQ(cash(), before);
    Player.Wait(0.5);
    TapOften(offer);
    EXPECT_EQ(cash(), before) << "An offer that opened by itself is bought without a question";
    ASSERT_TRUE(WaitForView<WidgetShopConfirmation>());
    Player.Wait(0.5);
    TapOften(*Player.FindButton("txt_shopConfirmationButton"));
    EXPECT_EQ(cash(), before - Player.Game()->Databases().ProductDB().GetConfig("productShrimpOffer")->Cost.Amount);
    EXPECT_FALSE(dynamic_cast<BaitOfferPopup*>(Canvas().Peek()));

    Player.Wait(1);
    Fisher.Menus().Shop().Show(ShopTab::Bait);
    Player.Wait(0.5);
    int64_t coins = Coins();
    std::vector<WidgetShopSectionItem*> shelf;
    Canvas().Peek()->Object().ForEachBelow<WidgetShopSectionItem>([&](auto& tile) { shelf.push_back(&tile); });
    Fisher.Tap(*shelf.at(1)); // squid; the first item is paid for with an ad
    ASSERT_TRUE(WaitForView<WidgetShopConfirmation>());
    Player.Frame(1);
    OrvelButton& buy = *Player.FindButton("txt_shopConfirmationButton");
    Fisher.Tap(buy); // the second half of a double tap
    EXPECT_EQ(Coins(), coins);
    Player.Wait(0.5);
    TapOften(buy); // the next taps hit the goods behind the popup
    EXPECT_EQ(Coins(), coins - Player.Game()->Databases().ProductDB().GetConfig("productBaitSquid")->Cost.Amount);
    EXPECT_EQ(Player.Game()->Player().GoodsManager().Get(GoodsType::Bait, CRC::CRC16("baitSquid")).Amount, 10);
    EXPECT_TRUE(dynamic_cast<ShopMenuView*>(Canvas().Peek())) << "Open view: " << Canvas().Peek()->TypeName();

    Canvas().Pop();
    GameMenuContext& menus = Fisher.Menus();
    menus.GearMenu().ShowBaitInventory(); // buying here needs no confirmation
    Player.Wait(1);
    Fisher.Tap(*dynamic_cast<InventoryGoodsView&>(*Canvas().Peek()).GetGoodsWidget(CRC::CRC16("baitSquid")));
    coins = Coins();
    auto& squid = *menus.Game().Databases().ProductDB().GetConfig("productBuySquid");
    OrvelButton* price = Player.FindButton(WidgetGoodsHelper::GetBuyText(menus, false, squid));
    ASSERT_TRUE(price);
    TapOften(*price);
    EXPECT_EQ(Coins(), coins - squid.Cost.Amount);
}

TEST_F(ImpatientTest, ABaitOfferThatWaitsForOtherScreensIsShownOnlyOnce) {
    ASSERT_TRUE(Player.WaitFor([&] { return Player.Game(); }));
    Fisher.Menus().Shop().Show();
    ASSERT_TRUE(Fisher.Begin());
    for (int i = 0; i < 2; ++i) Player.Game()->Player().LevelManager().Events().XPReadyEvent.Raise();
    while (!Fisher.IsAtSea()) Canvas().Pop();
    ASSERT_TRUE(WaitForView<BaitOfferPopup>());
    Canvas().Pop();
    Player.Wait(1);
    EXPECT_TRUE(Fisher.IsAtSea());
}

TEST_F(ImpatientTest, ANewLevelPostponesTheRequestForARatingUntilALaterPhoto) {
    ASSERT_TRUE(Fisher.Begin() && WaitForView<BaitOfferPopup>());
    std::string opened;
    Canvas().Events.ViewPushedEvent.Join(Fisher, [&](OrvelView& view) { opened += view.TypeName(); });
    ASSERT_TRUE(Fisher.Land() && Fisher.TakeRewards());
    auto isAsked = [&] { return opened.find("AlertPopup") != opened.npos; };
    EXPECT_FALSE(Player.WaitFor(isAsked, 2)) << "Views in the order in which they opened: " << opened;
    EXPECT_NE(opened.find("LevelUpMenuView"), opened.npos) << opened;
    for (int photos = 0; photos < 10 && !isAsked(); ++photos) { // an activity may postpone the request further
        Player.Wait(20);
        while (!Fisher.IsAtSea()) Canvas().Pop();
        Fisher.Menus().Events.FishSoldEvent.Raise();
        Fisher.Menus().Events.PhotoSentToFishbookEvent.Raise();
        Player.WaitFor(isAsked, 2);
    }
    EXPECT_TRUE(isAsked());
}

TEST_F(ImpatientTest, QueueingAnotherChestForUnlockingReplacesTheOneInTheQueue) {
    server::Store kept(Server.Folder() + "/server.db");
    for (int slot = 0; slot < 3; ++slot)
        kept.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) SELECT uid, ?, ?, ?, ? FROM users",
                    {slot, CRC::CRC16("chestEpic"), int(slot ? SlotStatus::Locked : SlotStatus::Unlocking),
                     DateTime::UtcNow().UnixSeconds() + 3600});
    ASSERT_TRUE(Fisher.Begin() && WaitForView<BaitOfferPopup>());
    Canvas().Pop();
    const PlayerChestSlotsManager& chests = Player.Game()->Player().ChestSlotsManager();
    for (int slot : {1, 2}) {
        Fisher.Menus().HudView().ChestSlots->ClickedEvent.Raise(slot);
        ASSERT_TRUE(Player.Tap("txt_chestSlotQueueButton"));
        auto isNext = [&] { return chests.Find(SlotStatus::Queued) == chests.GetSlot(slot); };
        EXPECT_TRUE(Player.WaitFor(isNext, 5)) << "The client does not queue the chest in slot " << slot;
        auto next = kept.Select("SELECT slot FROM chest_slots WHERE status = ?", {int(SlotStatus::Queued)});
        EXPECT_TRUE(next.size() == 1 && next[0].Number(0) == slot)
            << "The server does not queue the chest in slot " << slot;
    }
}

TEST_F(ImpatientTest, NoAdIsOfferedForAChestThatBecomesReadyWhileItsPopupIsOpen) {
    ASSERT_TRUE(Fisher.Begin() && WaitForView<BaitOfferPopup>());
    Canvas().Pop();
    NetworkMessageChestSlotsStatusReply slots;
    slots.States.push_back({.UnlockTimeSecs = uint32_t(Player.Game()->Time().UtcNow().UnixSeconds() + 3),
                            .Status = SlotStatus::Unlocking,
                            .ChestHashedID = CRC::CRC16("chestRare")});
    Player.Game()->Player().ChestSlotsManager().UpdateStatus(slots);
    Fisher.Menus().HudView().ChestSlots->ClickedEvent.Raise(0);
    EXPECT_TRUE(Player.FindButton("txt_chestSlotWatchAdsButton"));
    EXPECT_TRUE(Player.WaitFor([&] { return Player.FindButton("txt_chestSlotOpen"); }, 5));
    EXPECT_FALSE(Player.FindButton("txt_chestSlotWatchAdsButton"));
}

TEST_F(ImpatientTest, TwoChestsDoNotFlyIntoOneSlot) {
    ASSERT_TRUE(Fisher.Begin() && WaitForView<BaitOfferPopup>());
    Canvas().Pop();
    NetworkMessageChestSlotsStatusReply slots;
    slots.States.assign(4, {.Status = SlotStatus::Locked, .ChestHashedID = CRC::CRC16("chestCommon")});
    slots.States[2] = {};
    PlayerChestSlotsManager& chests = Player.Game()->Player().ChestSlotsManager();
    chests.UpdateStatus(slots);
    auto& strip = *Player.TestScene().Root().GetBelow<ChestSlotsController>();
    strip.LockChestSlots();
    slots.States[2] = slots.States[0];
    slots.OverflowChestHashedID = CRC::CRC16("chestCommon");
    chests.UpdateStatus(slots);
    Player.Wait(0.2);
    GameMenuContext& menus = Fisher.Menus();
    for (int i = 0; i < 2; ++i) {
        GoodsItem chest(GoodsType::Chest, CRC::CRC16("chestCommon"), 1);
        auto& won = menus.HudView().Add(WidgetGoodsHelper::CreateReward(menus, chest));
        strip.OnChestReceived(won);
    }
    EXPECT_TRUE(Player.WaitFor([&] { return Fisher.FindLabel("txt_chestSlotFullMsg1"); }, 5));
    ASSERT_TRUE(Player.Tap("txt_chestSlotFullDiscardButton"));
    EXPECT_TRUE(Fisher.IsAtSea());
    // According to the server's reply, there are no chests.
    EXPECT_TRUE(Player.WaitFor([&] { return !chests.Find(SlotStatus::Locked); }, 5));
}

TEST_F(ImpatientTest, ChangingGearAtMidnightDoesNotSkipTheDailyReward) {
    server::Store(Server.Folder() + "/server.db")
        .Change("INSERT INTO kits (uid, gear, effects, attributes) SELECT uid, ?, '', 0 FROM users",
                {CRC::CRC16("hatRain")});
    ASSERT_TRUE(Fisher.Begin() && WaitForView<BaitOfferPopup>());
    Canvas().Pop();
    Fisher.Menus().KitMenu().ShowChooseKitTypeMenu();
    KitManager& kits = Player.Game()->KitManager();
    for (auto& [id, kit] : kits.GetInventory())
        if (kit->GearConfig().Id == "hatRain") kits.GetMyLoadout()->ChangeKit(*kit);
    Server.GoToMidnight(0); // brings a daily reward
    Player.Wait(1);
    Fisher.Dismiss();
    EXPECT_TRUE(
        Player.WaitFor([&] { return Player.Game() && dynamic_cast<CheckInRewardMenuView*>(Canvas().Peek()); }, 5));
}

// The player has so much gear that a chest can't be opened.
struct CrowdedTest : ImpatientTest {
    void SetUp() override {
        ImpatientTest::SetUp();
        server::Store kept(Server.Folder() + "/server.db");
        for (int i = 0; i < 60; ++i)
            kept.Change("INSERT INTO kits (uid, gear, effects, attributes) SELECT uid, ?, '', 0 FROM users",
                        {CRC::CRC16("rod2")});
        kept.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) SELECT uid, 0, ?, ?, 0 FROM users",
                    {CRC::CRC16("chestRare"), int(SlotStatus::Locked)});
        ASSERT_TRUE(Fisher.Begin() && WaitForView<BaitOfferPopup>());
        Canvas().Pop();
        Session = *Player.Game();
    }
    void MakeSpaceForGear() { // sells some rods, and puts on another one
        ASSERT_TRUE(Player.Tap("txt_kitInventoryFullButton"));
        ASSERT_TRUE(dynamic_cast<ChooseKitTypeMenuView*>(Canvas().Peek()));
        KitManager& kits = Session->KitManager();
        std::vector<Kit*> rods;
        for (auto& [id, kit] : kits.GetInventory())
            if (kit->GearConfig().Id == "rod2") rods.push_back(kit);
        kits.GetMyLoadout()->ChangeKit(*rods.back());
        for (size_t i = 0; i < 20; ++i) rods[i]->Sell();
        Fisher.Dismiss();
        Player.Wait(3);
        ASSERT_TRUE(Session.Live());
    }
    bool Rejoins() {
        auto isBack = [&] {
            if (!Session.Live()) return Player.Game() != nullptr;
            // The last cast may have caught a fish. Then close the catch screen.
            if (Player.Game() && !Fisher.IsAtSea()) Fisher.AcceptOrCloseView();
            return false;
        };
        return Player.WaitFor(isBack, 10);
    }
    Weak<GameContext> Session;
};

TEST_F(CrowdedTest, SellingGearDoesNotDiscardAChestThatThePlayerHasJustWon) {
    GoodsItem chest(GoodsType::Chest, CRC::CRC16("chestCommon"), 1);
    NetworkMessageChestSlotsStatusReply slots;
    slots.States.assign(4, {.Status = SlotStatus::Locked, .ChestHashedID = chest.ID});
    slots.OverflowChestHashedID = chest.ID;
    Session->Player().ChestSlotsManager().UpdateStatus(slots);
    auto& won = Fisher.Menus().HudView().Add(WidgetGoodsHelper::CreateReward(Fisher.Menus(), chest));
    Player.TestScene().Root().GetBelow<ChestSlotsController>()->OnChestReceived(won);
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(Player.Tap("txt_chestSlotOpenNow"));
    MakeSpaceForGear();
    Canvas().Pop(); // the player decides not to open the chest
    ASSERT_TRUE(Player.Tap("txt_chestSlotFullDiscardButton"));
    Player.Swipe({200, 340}, {400, 500});
    ASSERT_TRUE(Player.WaitFor([&] { return Fisher.Boat().IsLineOut(); }, 1));
    Player.Wait(3);
    ASSERT_TRUE(Session.Live()) << "The client has rejoined the room although the line was out";
    Fisher.WaitAtSea([&] { return !Fisher.Boat().IsLineOut(); }, true);
    EXPECT_TRUE(Rejoins());
}

TEST_F(CrowdedTest, WatchingAnAdUnlocksAChestEvenIfThePlayerHasJustSoldGear) {
    Fisher.Menus().HudView().ChestSlots->ClickedEvent.Raise(0);
    ASSERT_TRUE(Player.Tap("txt_chestSlotWatchAdsButton"));
    MakeSpaceForGear();
    ASSERT_TRUE(Player.Tap("txt_chestSlotWatchAdsButton") && Player.Tap("txt_adClose"));
    EXPECT_TRUE(Rejoins());
    EXPECT_TRUE(Player.WaitFor([&] { return Player.Game()->Player().ChestSlotsManager().Find(SlotStatus::Unlocked); }));
}

}
}
