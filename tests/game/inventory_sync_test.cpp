// Buying, selling and earning: after each step the client shows what the server has stored, and each reward is shown
// only once.

#include "app/shell/backend_context.h"
#include "backend/mailbox_manager.h"
#include "economy/activities/activity_manager.h"
#include "economy/activities/activity_widgets.h"
#include "economy/inbox/inbox_menu.h"
#include "economy/shop/player_shop_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "economy/shop/shop_widgets.h"
#include "engine/device/files.h"
#include "engine/json.h"
#include "engine/log.h"
#include "gamedata/game_parameters.h"
#include "rewards_inventory/gear/kit_inventory_menu_view.h"
#include "rewards_inventory/gear/kit_popups.h"
#include "rewards_inventory/gear/kit_widgets.h"
#include "tests/game/angler.h"
#include "tests/game/player_totals.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

struct InventorySyncTest : testing::Test {
    LogCapture Log;
    InProcessServer Server;
    ScriptedPlayer Player;
    Angler Fisher{Player};
    std::map<std::string, int> Opened; // how many views of each type have opened

    GameContext& Game() { return *Player.Game(); }
    OrvelCanvas& Canvas() { return Fisher.Menus().Canvas(); }
    PlayerTotals Shown() { return PlayerTotals::Shown(Game()); }
    // Returns how often the server has sent a different amount from the one shown.
    int Corrections() {
        int count = 0;
        for (size_t at = 0; (at = Log.Text().find("has a delta of", at)) != std::string::npos; ++at) ++count;
        return count;
    }
    void ExpectStoredAndShown(const PlayerTotals& expected) {
        EXPECT_TRUE(Player.WaitFor([&] { return PlayerTotals::Kept(Server.Folder()) == expected; }, 10))
            << "Stored:   " << PlayerTotals::Kept(Server.Folder()) << "\nExpected: " << expected;
        Player.Wait(0.5);
        EXPECT_EQ(Shown(), expected);
    }
    OrvelButton* FindConfirmButton() { // the button of the confirmation popup on top, or null
        Player.Wait(0.5);
        OrvelButton* answer = nullptr;
        if (auto* question = dynamic_cast<KitDetailsPopup*>(Canvas().Peek()))
            question->Object().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
                if (button.Label() && !button.Label()->GetText().empty()) answer = &button;
            });
        return answer;
    }
    // Restarts the client, and changes the database while it is offline.
    void Restart(const std::function<void(server::Store&)>& change = {}) {
        Player.End();
        if (change) {
            server::Store kept(Server.Folder() + "/server.db");
            change(kept);
        }
        Player.Begin();
        ASSERT_TRUE(Player.WaitFor([&] { return Player.Game(); }));
    }
    void RestartAndGoToSea(const std::function<void(server::Store&)>& change = {}) {
        Restart(change);
        ASSERT_TRUE(Fisher.Begin() && Fisher.TakeRewards());
    }
    void CatchForContest() {
        ActivityManager& contests = Game().ActivityManager();
        ASSERT_TRUE(Player.WaitFor(
            [&] {
                auto& contest = contests.GetActivity();
                return contest && !contest->Finalized && contest->Scheduling.IsStarted(Game().Time().UtcNow());
            },
            300));
        ASSERT_TRUE(Fisher.Land() && Fisher.TakeRewards());
        ASSERT_GT(contests.GetActivity()->MyPosition(), 0);
    }
    void WinContest() {
        CatchForContest();
        ASSERT_TRUE(Player.WaitFor([&] { return Game().ActivityManager().GetActivity()->Finalized; }, 100));
    }
    int Letters() { return Game().Backend().MailboxManager()->GetMessagesCount(); } // as the HUD counts them
    bool OpenMail(const std::string& text) {
        InboxMenuView::Show(Fisher.Menus());
        if (!Player.WaitFor([&] { return Fisher.FindLabel(text); }, 5)) return false;
        Player.Wait(0.6);
        OrvelLabel* mail = Fisher.FindLabel(text);
        OrvelButton* open = nullptr; // the button next to that text
        for (OrvelButton* button : Player.FindButtons("txt_inboxMessageOpen"))
            if (std::abs(button->GetScreenPosition().Y - mail->GetScreenPosition().Y) < 40) open = button;
        if (!open) return false;
        Fisher.Tap(*open);
        if (!Player.Tap("OK")) return false;
        Fisher.Dismiss();
        return Fisher.IsAtSea();
    }
    void ExpectPrizeByMail() {
        RestartAndGoToSea();
        PlayerTotals expected = Shown();
        EXPECT_EQ(expected.Chests, 0);
        ASSERT_TRUE(OpenMail("txt_mailPrize"));
        ++expected.Chests;
        ExpectStoredAndShown(expected);
    }
    void Confirm() {
        OrvelButton* answer = FindConfirmButton();
        ASSERT_TRUE(answer) << "Open view: " << Canvas().Peek()->TypeName();
        Fisher.Tap(*answer);
        EXPECT_FALSE(FindConfirmButton());
    }
    // Restarts the client on the next day, which brings a daily reward, and on a stage that has offers.
    void RestartOnTheNextDay(int coins, int daysInARow, int days = 0) {
        Restart([&](server::Store& kept) {
            PlayerTotals::Give(Server.Folder(), coins);
            kept.Change("UPDATE users SET xp = ?, last_stage = 'gameStageAdventure1'", // the first level with offers
                        {Server.Tables().PlayerLevelDB().GetLevelXPNeeded("adventure", 8)});
            kept.Change("UPDATE check_ins SET day = day - 1, streak = ?, days = ?", {daysInARow, days});
        });
    }
    const std::vector<KitOffer>& Offers() {
        PlayerShopManager& shop = Game().Player().ShopManager();
        EXPECT_TRUE(Player.WaitFor([&] { return shop.GetGearOffer(); }, 5)); // the server may not have sent them yet
        return shop.GetGearOffer()->Offers;
    }
    void AskForFirstOffer() {
        Fisher.Menus().Shop().Show(ShopTab::Gear);
        Player.Wait(0.5);
        OrvelLabel* tile = Fisher.FindLabel(Game().KitManager().Get(Offers()[0].KitID)->GearConfig().TitleId());
        ASSERT_TRUE(tile);
        Fisher.Tap(*tile);
    }
    void BuyFirstOffer() {
        PlayerTotals expected = Shown();
        expected.Coins -= Offers()[0].Config->Cost.Amount;
        ++expected.Gear;
        AskForFirstOffer();
        Confirm();
        ExpectStoredAndShown(expected);
        auto isInShop = [&] { return dynamic_cast<ShopMenuView*>(Canvas().Peek()) != nullptr; };
        ASSERT_TRUE(Player.WaitFor([&] { return !isInShop(); }, 5)); // until a screen with the new gear covers the shop
        ASSERT_TRUE(Player.WaitFor(
            [&] {
                if (OrvelLabel* goOn = Fisher.FindLabel("txt_lootBoxContinueButton")) Fisher.Tap(*goOn);
                return isInShop();
            },
            10));
        EXPECT_TRUE(Fisher.FindLabel("txt_shopPurchased"));
        Fisher.Dismiss();
    }
    void SellSpareRod() {
        const Kit* worn = Game().KitManager().GetMyLoadout()->GetKit(GoodsType::Rod);
        auto spare = std::ranges::find_if(Game().KitManager().GetInventory(), [&](auto& owned) {
            return owned.second != worn && owned.second->GearConfig().HashedId() == worn->GearConfig().HashedId();
        });
        ASSERT_NE(spare, Game().KitManager().GetInventory().end());
        Sell(*spare->second);
    }
    void Sell(Kit& sold) {
        Fisher.Tap(*Fisher.Menus().HudView().KitButton);
        Player.Wait(0.5);
        for (Kit* chosen : {Game().KitManager().GetMyLoadout()->GetKit(sold.GearConfig().Type), &sold}) {
            Player.TestScene().Root().ForEachBelow<KitInventoryButton>([&](KitInventoryButton& button) {
                if (button.Kit == chosen) button.Trigger();
            });
            Player.Wait(0.5);
        }
        auto* inventory = dynamic_cast<KitInventoryMenuView*>(Canvas().Peek());
        ASSERT_TRUE(inventory) << "Open view: " << Canvas().Peek()->TypeName();
        PlayerTotals expected = Shown();
        expected.Coins += sold.GetSellReward().Amount;
        --expected.Gear;
        Fisher.Tap(*inventory->Object().GetBelow<KitInventoryDetailsBoxWidget>()->SellButton);
        Confirm();
        ExpectStoredAndShown(expected);
        Fisher.Dismiss();
        Fisher.Dismiss();
    }
};

TEST_F(InventorySyncTest, ClientAndServerAgreeOnThePlayersGoodsAndEachRewardIsShownOnce) {
    const int LEVEL_3 = Server.Tables().PlayerLevelDB().GetLevelXPNeeded("adventure", 3); // XP
    ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin());
    Player.End();
    PlayerTotals::Give(Server.Folder(), 100000);
    {
        server::Store kept(Server.Folder() + "/server.db");
        kept.Change("UPDATE users SET xp = ?", {LEVEL_3 - 1});
        kept.Change("INSERT INTO fish_book (uid, species, scale, count, level) SELECT uid, ?, 1900000, 2, 0 FROM users",
                    {CRC::CRC16("fishGoldfish")});
        kept.Change("INSERT INTO missions (uid, mission, day, redeemed, progress) SELECT uid, ?, 0, 0, 1 FROM users",
                    {CRC::CRC16("missionOpenChest")});
        kept.Change("INSERT INTO kits (uid, gear, effects, attributes) "
                    "SELECT kits.uid, gear, effects, 0 FROM kits JOIN worn ON kits.id = kit AND slot = 4");
    }
    Player.Begin();
    ASSERT_TRUE(Fisher.Begin() && Fisher.TakeRewards());
    Canvas().Events.ViewPushedEvent.Join(Fisher, [this](OrvelView& view) { ++Opened[view.TypeName()]; });

    // A mission that was completed in an earlier session can be claimed at once.
    EXPECT_EQ(Game().MissionManager().GetRedeemableCount(), 1);
    PlayerTotals expected = Shown();
    ++expected.Cash;
    ASSERT_TRUE(Fisher.ClaimMissions());
    ExpectStoredAndShown(expected);

    BuyFirstOffer();
    SellSpareRod();
    EXPECT_EQ(Corrections(), 0);

    // Levelling up a fish earns one XP, which is all that is missing for the next level. The player gets that XP with
    // the next catch.
    expected = Shown();
    expected.Coins -= Game().Databases().FishUpgradeDB().GetConfig("fishGoldfish", Rarity::Common)->GetCost(0)->Amount;
    ++expected.Cash;
    OrvelLabel* raise = Fisher.FindLabel("txt_upgradeFishButtonQuickLink");
    ASSERT_TRUE(raise);
    Fisher.Tap(*raise);
    ExpectStoredAndShown(expected);
    EXPECT_EQ(Corrections(), 0);

    // The catch that brings level 3 also brings the pass. So the player gets both rewards for that level: the normal
    // one, and the one that needs the pass.
    EXPECT_FALSE(Game().IsVIP());
    ASSERT_TRUE(Fisher.Land() && Fisher.TakeRewards());
    EXPECT_EQ(Game().Player().LevelManager().GetLevel(), 3);
    ExpectStoredAndShown(Shown());
    EXPECT_EQ(Corrections(), 0);
    EXPECT_EQ(Shown().Passes, 1);
    EXPECT_EQ(Shown().Cash, expected.Cash + 10 + 3);
    EXPECT_EQ(std::pair(Opened["LevelUpMenuView"], Opened["RewardMenuView"]), std::pair(1, 1));
}

// Something is won or bought at an inconvenient moment.
struct BadMoment {
    const char* Name;
    void (*Play)(InventorySyncTest& test);
};
void PrintTo(const BadMoment& moment, std::ostream* out) { *out << moment.Name; }
struct BadMomentTest : InventorySyncTest, testing::WithParamInterface<BadMoment> {};

TEST_P(BadMomentTest, TheInventoryOnTheScreenMatchesTheServersDatabase) {
    auto replace = [](const char*, auto& table) {
        if constexpr (std::is_same_v<std::decay_t<decltype(table)>, ActivityDatabase>)
            FromJson(R"({"_activityConfig":[{"ID":"activityMostFish","ScoreType":4,"RandomWeight":1,"MaxPlayers":8}]})",
                     table);
    };
    Server.Tables().Fields(replace); // any catch wins the contest
    Server.Ahead = 3 * 3600;         // the phone's clock is three hours behind
    ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin());
    GetParam().Play(*this);
}

constexpr BadMoment BAD_MOMENTS[] = {
    {"WinningAChestWithFullSlots",
     [](InventorySyncTest& test) {
         for (int i = 0; i < 2; ++i) {
             test.RestartAndGoToSea([](server::Store& kept) {
                 for (int slot = 0; slot < SlotState::COUNT; ++slot)
                     kept.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) "
                                 "SELECT uid, ?, ?, ?, 0 FROM users WHERE true ON CONFLICT DO NOTHING",
                                 {slot, CRC::CRC16("chestRare"), int(SlotStatus::Unlocked)});
             });
             test.WinContest();
             ASSERT_TRUE(test.Player.Tap("OK"));
             EXPECT_TRUE(test.Player.WaitFor([&] { return test.Fisher.FindLabel("txt_chestSlotFullMsg1"); }, 5));
             auto isOver = [&] { // the contest's panel has disappeared
                 auto* panel = test.Player.TestScene().Root().GetBelow<ActivityPanelView>();
                 return !panel || !panel->IsVisible();
             };
             EXPECT_TRUE(test.Player.WaitFor(isOver, 3));
         }
         test.RestartAndGoToSea();    // without answering the question about the full slots
         for (int free : {0, 0, 1}) { // the two chests that were won fill the first two free slots
             ASSERT_TRUE(test.Fisher.OpenChest(SlotStatus::Unlocked));
             EXPECT_EQ(test.Shown().Chests, SlotState::COUNT - free);
             test.ExpectStoredAndShown(test.Shown());
         }
     }},
    {"OfflineWhenAContestEnds",
     [](InventorySyncTest& test) {
         test.CatchForContest();
         test.Player.End();
         InProcessServer::Pass(200);
         test.ExpectPrizeByMail();
     }},
    {"FrozenWhenAContestEnds",
     [](InventorySyncTest& test) {
         test.CatchForContest();
         ScheduledItem contest = test.Game().ActivityManager().GetActivity()->Scheduling;
         test.Player.WaitFor([&] { return contest.IsFinished(test.Game().Time().UtcNow().AddSeconds(10)); }, 100);
         int letters = test.Letters();
         InProcessServer::Pass(15); // during this time, the client is frozen
         EXPECT_TRUE(test.Player.WaitFor([&] { return test.Letters() > letters; }, 5));
         const ActivityRef& results = test.Game().ActivityManager().GetActivities()[0];
         EXPECT_TRUE(results->Finalized && results->Reward.IsEmpty());
         test.ExpectPrizeByMail();
     }},
    {"OnAnotherStageWhenAContestEnds",
     [](InventorySyncTest& test) {
         test.RestartAndGoToSea([](server::Store& kept) { kept.Change("UPDATE users SET xp = 65535"); });
         test.CatchForContest();
         test.Game().ConnectToGameStage("gameStageAdventure2");
         ASSERT_TRUE(test.Player.WaitFor([&] {
             return test.Player.Game() && test.Game().GameParameters().GameStageConfig.Id == "gameStageAdventure2";
         }));
         int letters = test.Letters();
         EXPECT_TRUE(test.Player.WaitFor([&] { return test.Letters() > letters; }, 200));
         test.ExpectPrizeByMail();
     }},
    {"ClaimingDailyMissionsAfterMidnight",
     [](InventorySyncTest& test) {
         test.RestartAndGoToSea(
             [](server::Store& kept) { kept.Change("UPDATE missions SET progress = 1000000 WHERE day > 0"); });
         int count = test.Game().MissionManager().GetRedeemableCount();
         EXPECT_EQ(count, 3);
         PlayerTotals expected = test.Shown();
         test.Server.GoToMidnight(-TICKS_PER_SECOND);
         test.Player.Wait(3);
         ASSERT_TRUE(test.Fisher.TakeRewards());
         expected.Cash += 4; // the second day's reward
         for (; count; --count) {
             EXPECT_EQ(test.Game().MissionManager().GetRedeemableCount(), count);
             ASSERT_TRUE(test.Fisher.ClaimMissions());
             expected.Cash += 5;
             test.ExpectStoredAndShown(expected);
         }
     }},
    {"AfterTheServersClockWasAhead", // the server's clock was 400 days ahead, and has been corrected
     [](InventorySyncTest& test) {
         PlayerTotals before = test.Shown();
         test.RestartAndGoToSea([](server::Store& kept) {
             kept.Change("UPDATE check_ins SET day = day + 400, streak = 4");
             kept.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) "
                         "SELECT uid, 0, ?, ?, 4000000000 FROM users WHERE true "
                         "ON CONFLICT DO UPDATE SET chest = excluded.chest, status = excluded.status, "
                         "unlock_time = excluded.unlock_time",
                         {CRC::CRC16("chestRare"), int(SlotStatus::Unlocking)});
         });
         EXPECT_EQ(test.Shown().Coins, before.Coins + 800);
         const ChestSlot* chest = test.Game().Player().ChestSlotsManager().GetSlot(0);
         EXPECT_LE(chest->UnlockEndTime->SecondsSince(test.Game().Time().UtcNow()), chest->UnlockDurationHours * 3600);
         test.RestartAndGoToSea();
         EXPECT_EQ(test.Shown().Coins, before.Coins + 800);
     }},
    {"SellingGearFromAnOffer",
     [](InventorySyncTest& test) {
         test.RestartAndGoToSea([&](server::Store&) { PlayerTotals::Give(test.Server.Folder(), 100000); });
         uint64_t piece = test.Offers()[0].KitID;
         test.BuyFirstOffer();
         test.Sell(*test.Game().KitManager().Get(piece));
         EXPECT_EQ(std::ranges::count(test.Offers(), piece, &KitOffer::KitID), 0);
         test.BuyFirstOffer();
     }},
    {"BuyingMissingCoinsForAnOffer", // the player has to buy the missing coins first
     [](InventorySyncTest& test) {
         test.RestartAndGoToSea([&](server::Store&) { PlayerTotals::Give(test.Server.Folder(), 100, 20); });
         uint64_t piece = test.Offers()[0].KitID;
         test.AskForFirstOffer();
         test.Confirm();
         test.Fisher.Tap(*test.Canvas().Peek()->Object().GetBelow<WidgetShopSectionItem>());
         test.Player.Wait(1);
         EXPECT_EQ(test.Shown().Coins, 3100);
         EXPECT_EQ(test.Offers()[0].KitID, piece);
         test.BuyFirstOffer();
     }},
    {"BuyingAnOfferAtMidnight",
     [](InventorySyncTest& test) {
         test.RestartAndGoToSea([&](server::Store&) { PlayerTotals::Give(test.Server.Folder(), 100000); });
         PlayerTotals expected = test.Shown();
         for (bool isQuick : {true, false}) { // true: the player buys before the new offers arrive
             test.AskForFirstOffer();
             OrvelButton* buy = test.FindConfirmButton();
             ASSERT_TRUE(buy);
             test.Server.GoToMidnight(1);
             if (isQuick) buy->Trigger();
             test.Player.Wait(2);
             EXPECT_TRUE(dynamic_cast<ShopMenuView*>(test.Canvas().Peek()))
                 << "Open view: " << test.Canvas().Peek()->TypeName();
             test.Fisher.Dismiss();
             test.Player.Wait(1);
             ASSERT_TRUE(test.Fisher.TakeRewards());
             if (isQuick) { // the second day's reward, otherwise the third day's
                 expected.Cash += 4;
             } else {
                 expected.Coins += 400;
                 ++expected.Gear;
             }
             test.ExpectStoredAndShown(expected);
             EXPECT_EQ(test.Offers().size(), 6u);
             auto isDaily = [](const Mission* mission) { return mission->Config.Kind == MissionKind::Daily; };
             EXPECT_EQ(std::ranges::count_if(test.Game().MissionManager().GetMissions(), isDaily), 3)
                 << "The list must contain only the three daily missions of the current day";
         }
     }},
    {"BuyingBaitOnTheDayOfAReward",
     [](InventorySyncTest& test) {
         Preferences::DeleteKey("PromoProfiles");
         test.RestartOnTheNextDay(7000, 4);
         ASSERT_TRUE(test.Player.WaitFor([&] {
             if (dynamic_cast<BaitOfferPopup*>(test.Canvas().Peek())) return true;
             if (!test.Fisher.IsAtSea()) test.Fisher.AcceptOrCloseView();
             return false;
         }));
         PlayerTotals expected = test.Shown();
         EXPECT_EQ(expected.Coins, 7000 + 800);
         expected.Cash -= test.Game().Databases().ProductDB().GetConfig("productShrimpOffer")->Cost.Amount;
         expected.Baits += 30;
         test.Player.Wait(1);
         test.Fisher.Tap(*test.Canvas().Peek()->Object().GetBelow<WidgetShopSectionItem>());
         test.Player.Wait(0.5);
         ASSERT_TRUE(test.Player.Tap("txt_shopConfirmationButton"));
         test.ExpectStoredAndShown(expected);
     }},
    {"BuyingBaitBeforeTheDailyReward", // the player can only afford the purchase with that reward
     [](InventorySyncTest& test) {
         int price = test.Game().Databases().ProductDB().GetConfig("productBaitSquid")->Cost.Amount;
         test.RestartOnTheNextDay(price - 500, 4, 2);
         int64_t gear = test.Shown().Gear;
         GameMenuContext& menus = test.Fisher.Menus();
         menus.Shop().Show();
         menus.Shop().BuyProduct(*test.Game().Databases().ProductDB().GetConfig("productBaitSquid"));
         ASSERT_TRUE(test.Fisher.Begin());
         test.Fisher.Dismiss();
         ASSERT_TRUE(test.Fisher.TakeRewards());
         EXPECT_EQ(test.Shown().Coins, 800 - 500);
         EXPECT_EQ(test.Shown().Gear, gear + 1); // from the chest in the third day's reward
         test.ExpectStoredAndShown(test.Shown());
     }},
};
INSTANTIATE_TEST_SUITE_P(, BadMomentTest, testing::ValuesIn(BAD_MOMENTS),
                         [](auto& moment) { return std::string(moment.param.Name); });

}
}
