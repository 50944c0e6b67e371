// Whoever taps on, and what comes while something else is open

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
#include "tests/game/books.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

// On a sea where chests and offers come, with plenty of money
struct ImpatientTest : testing::Test {
    ServedWorld Server;
    ScriptedPlayer Player;
    Angler Impatient{Player};

    void SetUp() override {
        ASSERT_TRUE(Player.SignInAsGuest() && Impatient.Begin());
        Player.End();
        Preferences::DeleteKey("PromoProfiles");
        Books::Give(Server.Folder(), 100000);
        server::Store(Server.Folder() + "/server.db")
            .Change("UPDATE users SET xp = ?, last_stage = 'gameStageAdventure1'", // the next catch brings a level
                    {Server.Tables().PlayerLevelDB().GetLevelXPNeeded("adventure", 11) - 1});
        Player.Begin();
    }
    OrvelCanvas& Canvas() { return Impatient.Menus().Canvas(); }
    int64_t Coins() { return Books::Shown(*Player.Game()).Coins; }
    template<class T> bool Comes() { // perhaps after what the player is granted
        return Player.WaitFor(
            [&] {
                if (dynamic_cast<RewardMenuView*>(Canvas().Peek())) Canvas().Pop();
                return dynamic_cast<T*>(Canvas().Peek());
            },
            10);
    }
    void TapOften(OrvelWidget& widget) {
        Vec2 place = widget.GetScreenPosition(); // soon others lie there
        for (int i = 0; i < 8; ++i) Player.Tap(place);
    }
};

TEST_F(ImpatientTest, WhoTapsOnBuysOnlyOnce) {
    ASSERT_TRUE(Impatient.Begin() && Comes<BaitOfferPopup>());
    auto& offer = *Canvas().Peek()->Object().GetBelow<WidgetShopSectionItem>();
    auto cash = [&] { return Books::Shown(*Player.Game()).Cash; };
    int64_t before = cash();
    Player.Frame(1);      // the phone was busy, and nobody has seen it yet
    Impatient.Tap(offer); // the finger was steering
    EXPECT_EQ(cash(), before);
    Player.Wait(0.5);
    TapOften(offer);
    EXPECT_EQ(cash(), before - Player.Game()->Databases().ProductDB().GetConfig("productShrimpOffer")->Cost.Amount);
    EXPECT_FALSE(dynamic_cast<BaitOfferPopup*>(Canvas().Peek()));

    Player.Wait(1);
    Impatient.Menus().Shop().Show(ShopTab::Bait);
    Player.Wait(0.5);
    int64_t coins = Coins();
    std::vector<WidgetShopSectionItem*> shelf;
    Canvas().Peek()->Object().ForEachBelow<WidgetShopSectionItem>([&](auto& tile) { shelf.push_back(&tile); });
    Impatient.Tap(*shelf.at(1)); // squid, behind the film that pays
    ASSERT_TRUE(Comes<WidgetShopConfirmation>());
    Player.Frame(1);
    OrvelButton& buy = *Player.FindButton("txt_shopConfirmationButton");
    Impatient.Tap(buy); // the end of a double tap
    EXPECT_EQ(Coins(), coins);
    Player.Wait(0.5);
    TapOften(buy); // other goods lie below it
    EXPECT_EQ(Coins(), coins - Player.Game()->Databases().ProductDB().GetConfig("productBaitSquid")->Cost.Amount);
    EXPECT_EQ(Player.Game()->Player().GoodsManager().Get(GoodsType::Bait, CRC::CRC16("baitSquid")).Amount, 10);
    EXPECT_TRUE(dynamic_cast<ShopMenuView*>(Canvas().Peek())) << Canvas().Peek()->TypeName();

    Canvas().Pop();
    GameMenuContext& menus = Impatient.Menus();
    menus.GearMenu().ShowBaitInventory(); // which asks nothing
    Player.Wait(1);
    Impatient.Tap(*dynamic_cast<InventoryGoodsView&>(*Canvas().Peek()).GetGoodsWidget(CRC::CRC16("baitSquid")));
    coins = Coins();
    auto& squid = *menus.Game().Databases().ProductDB().GetConfig("productBuySquid");
    OrvelButton* price = Player.FindButton(WidgetGoodsHelper::GetBuyText(menus, false, squid));
    ASSERT_TRUE(price);
    TapOften(*price);
    EXPECT_EQ(Coins(), coins - squid.Cost.Amount);
}

TEST_F(ImpatientTest, AnOfferThatWaitsComesOnce) {
    ASSERT_TRUE(Player.WaitFor([&] { return Player.Game(); }));
    Impatient.Menus().Shop().Show();
    ASSERT_TRUE(Impatient.Begin());
    for (int i = 0; i < 2; ++i) Player.Game()->Player().LevelManager().Events().XPReadyEvent.Raise();
    while (!Impatient.IsAtSea()) Canvas().Pop();
    ASSERT_TRUE(Comes<BaitOfferPopup>());
    Canvas().Pop();
    Player.Wait(1);
    EXPECT_TRUE(Impatient.IsAtSea());
}

TEST_F(ImpatientTest, TheNewLevelComesBeforeTheQuestionForARating) {
    ASSERT_TRUE(Impatient.Begin() && Comes<BaitOfferPopup>());
    std::string opened;
    Canvas().Events.ViewPushedEvent.Join(Impatient, [&](OrvelView& view) { opened += view.TypeName(); });
    ASSERT_TRUE(Impatient.Land() && Impatient.TakeRewards());
    EXPECT_TRUE(Player.WaitFor([&] { return opened.find("AlertPopup") != opened.npos; }, 5));
    EXPECT_LT(opened.find("LevelUpMenuView"), opened.find("AlertPopup")) << opened;
}

TEST_F(ImpatientTest, TheChestThatIsQueuedLastIsTheNext) {
    server::Store kept(Server.Folder() + "/server.db");
    for (int slot = 0; slot < 3; ++slot)
        kept.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) SELECT uid, ?, ?, ?, ? FROM users",
                    {slot, CRC::CRC16("chestEpic"), int(slot ? SlotStatus::Locked : SlotStatus::Unlocking),
                     DateTime::UtcNow().UnixSeconds() + 3600});
    ASSERT_TRUE(Impatient.Begin() && Comes<BaitOfferPopup>());
    Canvas().Pop();
    const PlayerChestSlotsManager& chests = Player.Game()->Player().ChestSlotsManager();
    for (int slot : {1, 2}) {
        Impatient.Menus().HudView().ChestSlots->ClickedEvent.Raise(slot);
        ASSERT_TRUE(Player.Tap("txt_chestSlotQueueButton"));
        auto isNext = [&] { return chests.Find(SlotStatus::Queued) == chests.GetSlot(slot); };
        EXPECT_TRUE(Player.WaitFor(isNext, 5)) << slot;
        auto next = kept.Select("SELECT slot FROM chest_slots WHERE status = ?", {int(SlotStatus::Queued)});
        EXPECT_TRUE(next.size() == 1 && next[0].Number(0) == slot) << slot;
    }
}

TEST_F(ImpatientTest, TwoChestsDoNotFlyIntoOneSlot) {
    ASSERT_TRUE(Impatient.Begin() && Comes<BaitOfferPopup>());
    Canvas().Pop();
    NetworkMessageChestSlotsStatusReply slots;
    slots.States.assign(4, {.Status = SlotStatus::Locked, .ChestHashedID = CRC::CRC16("chestCommon")});
    slots.States[2] = {};
    PlayerChestSlotsManager& chests = Player.Game()->Player().ChestSlotsManager();
    chests.UpdateStatus(slots);
    auto& strip = *Player.Stage().Root().GetBelow<ChestSlotsController>();
    strip.LockChestSlots();
    slots.States[2] = slots.States[0];
    slots.OverflowChestHashedID = CRC::CRC16("chestCommon");
    chests.UpdateStatus(slots);
    Player.Wait(0.2);
    GameMenuContext& menus = Impatient.Menus();
    for (int i = 0; i < 2; ++i) {
        GoodsItem chest(GoodsType::Chest, CRC::CRC16("chestCommon"), 1);
        auto& won = menus.HudView().Add(WidgetGoodsHelper::CreateReward(menus, chest));
        strip.OnChestReceived(won);
    }
    EXPECT_TRUE(Player.WaitFor([&] { return Impatient.FindLabel("txt_chestSlotFullMsg1"); }, 5));
    ASSERT_TRUE(Player.Tap("txt_chestSlotFullDiscardButton"));
    EXPECT_TRUE(Impatient.IsAtSea());
    // The server, which knows of no chest, answers.
    EXPECT_TRUE(Player.WaitFor([&] { return !chests.Find(SlotStatus::Locked); }, 5));
}

TEST_F(ImpatientTest, WhoPutsOnAnotherHatSeesWhatHeEarnsBeforeHeRejoins) {
    server::Store(Server.Folder() + "/server.db")
        .Change("INSERT INTO kits (uid, gear, effects, attributes) SELECT uid, ?, '', 0 FROM users",
                {CRC::CRC16("hatRain")});
    ASSERT_TRUE(Impatient.Begin() && Comes<BaitOfferPopup>());
    Canvas().Pop();
    Impatient.Menus().KitMenu().ShowChooseKitTypeMenu();
    KitManager& kits = Player.Game()->KitManager();
    for (auto& [id, kit] : kits.GetInventory())
        if (kit->GearConfig().Id == "hatRain") kits.GetMyLoadout()->ChangeKit(*kit);
    Server.GoToMidnight(0); // a new day pays
    Player.Wait(1);
    Impatient.Dismiss();
    EXPECT_TRUE(
        Player.WaitFor([&] { return Player.Game() && dynamic_cast<CheckInRewardMenuView*>(Canvas().Peek()); }, 5));
}

// Whose locker is too full for what lies in a chest
struct CrowdedTest : ImpatientTest {
    void SetUp() override {
        ImpatientTest::SetUp();
        server::Store kept(Server.Folder() + "/server.db");
        for (int i = 0; i < 60; ++i)
            kept.Change("INSERT INTO kits (uid, gear, effects, attributes) SELECT uid, ?, '', 0 FROM users",
                        {CRC::CRC16("rod2")});
        kept.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) SELECT uid, 0, ?, ?, 0 FROM users",
                    {CRC::CRC16("chestRare"), int(SlotStatus::Locked)});
        ASSERT_TRUE(Impatient.Begin() && Comes<BaitOfferPopup>());
        Canvas().Pop();
        Session = *Player.Game();
    }
    void MakeRoom() { // and puts on another rod
        ASSERT_TRUE(Player.Tap("txt_kitInventoryFullButton"));
        ASSERT_TRUE(dynamic_cast<ChooseKitTypeMenuView*>(Canvas().Peek()));
        KitManager& kits = Session->KitManager();
        std::vector<Kit*> rods;
        for (auto& [id, kit] : kits.GetInventory())
            if (kit->GearConfig().Id == "rod2") rods.push_back(kit);
        kits.GetMyLoadout()->ChangeKit(*rods.back());
        for (size_t i = 0; i < 20; ++i) rods[i]->Sell();
        Impatient.Dismiss();
        Player.Wait(3);
        ASSERT_TRUE(Session.Live());
    }
    bool Rejoins() {
        auto isBack = [&] {
            if (!Session.Live()) return Player.Game() != nullptr;
            if (Player.Game() && !Impatient.IsAtSea()) Impatient.TouchWhatLeadsOn(); // a fish had bitten
            return false;
        };
        return Player.WaitFor(isBack, 10);
    }
    Weak<GameContext> Session;
};

TEST_F(CrowdedTest, WhoMakesRoomForAChestIsStillAskedAboutIt) {
    GoodsItem chest(GoodsType::Chest, CRC::CRC16("chestCommon"), 1);
    NetworkMessageChestSlotsStatusReply slots;
    slots.States.assign(4, {.Status = SlotStatus::Locked, .ChestHashedID = chest.ID});
    slots.OverflowChestHashedID = chest.ID;
    Session->Player().ChestSlotsManager().UpdateStatus(slots);
    auto& won = Impatient.Menus().HudView().Add(WidgetGoodsHelper::CreateReward(Impatient.Menus(), chest));
    Player.Stage().Root().GetBelow<ChestSlotsController>()->OnChestReceived(won);
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(Player.Tap("txt_chestSlotOpenNow"));
    MakeRoom();
    Canvas().Pop(); // he thinks better of it
    ASSERT_TRUE(Player.Tap("txt_chestSlotFullDiscardButton"));
    Player.Swipe({200, 340}, {400, 500});
    ASSERT_TRUE(Player.WaitFor([&] { return Impatient.Boat().IsLineOut(); }, 1));
    Player.Wait(3);
    ASSERT_TRUE(Session.Live()) << "It tore the line";
    Impatient.WaitAtSea([&] { return !Impatient.Boat().IsLineOut(); }, true);
    EXPECT_TRUE(Rejoins());
}

TEST_F(CrowdedTest, WhoMakesRoomForAChestSeesTheFilmThatOpensIt) {
    Impatient.Menus().HudView().ChestSlots->ClickedEvent.Raise(0);
    ASSERT_TRUE(Player.Tap("txt_chestSlotWatchAdsButton"));
    MakeRoom();
    ASSERT_TRUE(Player.Tap("txt_chestSlotWatchAdsButton") && Player.Tap("txt_adClose"));
    EXPECT_TRUE(Rejoins());
    EXPECT_TRUE(Player.WaitFor([&] { return Player.Game()->Player().ChestSlotsManager().Find(SlotStatus::Unlocked); }));
}

}
}
