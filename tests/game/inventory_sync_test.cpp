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
    Angler Trader{Player};
    std::map<std::string, int> Opened; // how many views of each type have opened

    GameContext& Game() { return *Player.Game(); }
    OrvelCanvas& Canvas() { return Trader.Menus().Canvas(); }
    PlayerTotals Shown() { return PlayerTotals::Shown(Game()); }
    // Returns how often the server has sent a different amount from the one shown.
    int Corrections() {
        int count = 0;
        for (size_t at = 0; (at = Log.Text().find("has a delta of", at)) != std::string::npos; ++at) ++count;
        return count;
    }
    void ExpectBothSidesToHold(const PlayerTotals& expected) {
        EXPECT_TRUE(Player.WaitFor([&] { return PlayerTotals::Kept(Server.Folder()) == expected; }, 10))
            << "kept " << PlayerTotals::Kept(Server.Folder()) << "\nnot  " << expected;
        Player.Wait(0.5);
        EXPECT_EQ(Shown(), expected);
    }
    OrvelButton* Answer() { // the button of the confirmation popup on top, or null
        Player.Wait(0.5);
        OrvelButton* answer = nullptr;
        if (auto* question = dynamic_cast<KitDetailsPopup*>(Canvas().Peek()))
            question->Object().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
                if (button.Label() && !button.Label()->GetText().empty()) answer = &button;
            });
        return answer;
    }
    // Restarts the client, and changes the database while it is offline.
    void ComeBack(const std::function<void(server::Store&)>& change = {}) {
        Player.End();
        if (change) {
            server::Store kept(Server.Folder() + "/server.db");
            change(kept);
        }
        Player.Begin();
        ASSERT_TRUE(Player.WaitFor([&] { return Player.Game(); }));
    }
    void Return(const std::function<void(server::Store&)>& change = {}) {
        ComeBack(change);
        ASSERT_TRUE(Trader.Begin() && Trader.TakeRewards());
    }
    void CatchForContest() {
        ActivityManager& contests = Game().ActivityManager();
        ASSERT_TRUE(Player.WaitFor(
            [&] {
                auto& contest = contests.GetActivity();
                return contest && !contest->Finalized && contest->Scheduling.IsStarted(Game().Time().UtcNow());
            },
            300));
        ASSERT_TRUE(Trader.Land() && Trader.TakeRewards());
        ASSERT_GT(contests.GetActivity()->MyPosition(), 0);
    }
    void WinContest() {
        CatchForContest();
        ASSERT_TRUE(Player.WaitFor([&] { return Game().ActivityManager().GetActivity()->Finalized; }, 100));
    }
    int Letters() { return Game().Backend().MailboxManager()->GetMessagesCount(); } // as the HUD counts them
    bool OpenMail(const std::string& text) {
        InboxMenuView::Show(Trader.Menus());
        if (!Player.WaitFor([&] { return Trader.FindLabel(text); }, 5)) return false;
        Player.Wait(0.6);
        OrvelLabel* mail = Trader.FindLabel(text);
        OrvelButton* open = nullptr; // the button next to that text
        for (OrvelButton* button : Player.FindButtons("txt_inboxMessageOpen"))
            if (std::abs(button->GetScreenPosition().Y - mail->GetScreenPosition().Y) < 40) open = button;
        if (!open) return false;
        Trader.Tap(*open);
        if (!Player.Tap("OK")) return false;
        Trader.Dismiss();
        return Trader.IsAtSea();
    }
    void ExpectPrizeByMail() {
        Return();
        PlayerTotals expected = Shown();
        EXPECT_EQ(expected.Chests, 0);
        ASSERT_TRUE(OpenMail("txt_mailPrize"));
        ++expected.Chests;
        ExpectBothSidesToHold(expected);
    }
    void Confirm() {
        OrvelButton* answer = Answer();
        ASSERT_TRUE(answer) << Canvas().Peek()->TypeName();
        Trader.Tap(*answer);
        EXPECT_FALSE(Answer());
    }
    // Restarts the client on the next day, which brings a daily reward, and on a stage that has offers.
    void ComeBackWith(int coins, int daysInARow, int days = 0) {
        ComeBack([&](server::Store& kept) {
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
        Trader.Menus().Shop().Show(ShopTab::Gear);
        Player.Wait(0.5);
        OrvelLabel* tile = Trader.FindLabel(Game().KitManager().Get(Offers()[0].KitID)->GearConfig().TitleId());
        ASSERT_TRUE(tile);
        Trader.Tap(*tile);
    }
    void BuyFirstOffer() {
        PlayerTotals expected = Shown();
        expected.Coins -= Offers()[0].Config->Cost.Amount;
        ++expected.Gear;
        AskForFirstOffer();
        Confirm();
        ExpectBothSidesToHold(expected);
        auto isInShop = [&] { return dynamic_cast<ShopMenuView*>(Canvas().Peek()) != nullptr; };
        ASSERT_TRUE(Player.WaitFor([&] { return !isInShop(); }, 5)); // a screen shows the new gear
        ASSERT_TRUE(Player.WaitFor(
            [&] {
                if (OrvelLabel* goOn = Trader.FindLabel("txt_lootBoxContinueButton")) Trader.Tap(*goOn);
                return isInShop();
            },
            10));
        EXPECT_TRUE(Trader.FindLabel("txt_shopPurchased"));
        Trader.Dismiss();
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
        Trader.Tap(*Trader.Menus().HudView().KitButton);
        Player.Wait(0.5);
        for (Kit* chosen : {Game().KitManager().GetMyLoadout()->GetKit(sold.GearConfig().Type), &sold}) {
            Player.Stage().Root().ForEachBelow<KitInventoryButton>([&](KitInventoryButton& button) {
                if (button.Kit == chosen) button.Trigger();
            });
            Player.Wait(0.5);
        }
        auto* inventory = dynamic_cast<KitInventoryMenuView*>(Canvas().Peek());
        ASSERT_TRUE(inventory) << Canvas().Peek()->TypeName();
        PlayerTotals expected = Shown();
        expected.Coins += sold.GetSellReward().Amount;
        --expected.Gear;
        Trader.Tap(*inventory->Object().GetBelow<KitInventoryDetailsBoxWidget>()->SellButton);
        Confirm();
        ExpectBothSidesToHold(expected);
        Trader.Dismiss();
        Trader.Dismiss();
    }
};

TEST_F(InventorySyncTest, ClientAndServerAgreeAndEachGainIsShownOnce) {
    const int LEVEL_3 = Server.Tables().PlayerLevelDB().GetLevelXPNeeded("adventure", 3); // XP
    ASSERT_TRUE(Player.SignInAsGuest() && Trader.Begin());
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
    ASSERT_TRUE(Trader.Begin() && Trader.TakeRewards());
    Canvas().Events.ViewPushedEvent.Join(Trader, [this](OrvelView& view) { ++Opened[view.TypeName()]; });

    // A mission that was completed in an earlier session can be claimed at once.
    EXPECT_EQ(Game().MissionManager().GetRedeemableCount(), 1);
    PlayerTotals expected = Shown();
    ++expected.Cash;
    ASSERT_TRUE(Trader.ClaimMissions());
    ExpectBothSidesToHold(expected);

    BuyFirstOffer();
    SellSpareRod();
    EXPECT_EQ(Corrections(), 0);

    // Levelling up a fish earns one XP, which is all that is missing for the next level. The player gets that XP with
    // the next catch.
    expected = Shown();
    expected.Coins -= Game().Databases().FishUpgradeDB().GetConfig("fishGoldfish", Rarity::Common)->GetCost(0)->Amount;
    ++expected.Cash;
    OrvelLabel* raise = Trader.FindLabel("txt_upgradeFishButtonQuickLink");
    ASSERT_TRUE(raise);
    Trader.Tap(*raise);
    ExpectBothSidesToHold(expected);
    EXPECT_EQ(Corrections(), 0);

    // The catch that brings level 3 also brings the pass. So the player gets both rewards for that level: the normal
    // one, and the one that needs the pass.
    EXPECT_FALSE(Game().IsVIP());
    ASSERT_TRUE(Trader.Land() && Trader.TakeRewards());
    EXPECT_EQ(Game().Player().LevelManager().GetLevel(), 3);
    ExpectBothSidesToHold(Shown());
    EXPECT_EQ(Corrections(), 0);
    EXPECT_EQ(Shown().Passes, 1);
    EXPECT_EQ(Shown().Cash, expected.Cash + 10 + 3);
    EXPECT_EQ(std::pair(Opened["LevelUpMenuView"], Opened["RewardMenuView"]), std::pair(1, 1));
}

// Something is won or bought at an inconvenient moment.
struct BadMoment {
    const char* Name;
    void (*Play)(InventorySyncTest& at);
};
void PrintTo(const BadMoment& moment, std::ostream* out) { *out << moment.Name; }
struct BadMomentTest : InventorySyncTest, testing::WithParamInterface<BadMoment> {};

TEST_P(BadMomentTest, ClientAndServerAgreeOnWhatThePlayerOwns) {
    auto replace = [](const char*, auto& table) {
        if constexpr (std::is_same_v<std::decay_t<decltype(table)>, ActivityDatabase>)
            FromJson(R"({"_activityConfig":[{"ID":"activityMostFish","ScoreType":4,"RandomWeight":1,"MaxPlayers":8}]})",
                     table);
    };
    Server.Tables().Fields(replace); // any catch wins the contest
    Server.Ahead = 3 * 3600;         // the phone's clock is three hours behind
    ASSERT_TRUE(Player.SignInAsGuest() && Trader.Begin());
    GetParam().Play(*this);
}

constexpr BadMoment BAD_MOMENTS[] = {
    {"FullSlots",
     [](InventorySyncTest& at) {
         for (int i = 0; i < 2; ++i) {
             at.Return([](server::Store& kept) {
                 for (int slot = 0; slot < SlotState::COUNT; ++slot)
                     kept.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) "
                                 "SELECT uid, ?, ?, ?, 0 FROM users WHERE true ON CONFLICT DO NOTHING",
                                 {slot, CRC::CRC16("chestRare"), int(SlotStatus::Unlocked)});
             });
             at.WinContest();
             ASSERT_TRUE(at.Player.Tap("OK"));
             EXPECT_TRUE(at.Player.WaitFor([&] { return at.Trader.FindLabel("txt_chestSlotFullMsg1"); }, 5));
             auto isOver = [&] { // the contest's panel has disappeared
                 auto* panel = at.Player.Stage().Root().GetBelow<ActivityPanelView>();
                 return !panel || !panel->IsVisible();
             };
             EXPECT_TRUE(at.Player.WaitFor(isOver, 3));
         }
         at.Return();                 // without answering the question about the full slots
         for (int free : {0, 0, 1}) { // the two chests that were won fill the first two free slots
             ASSERT_TRUE(at.Trader.OpenChest(SlotStatus::Unlocked));
             EXPECT_EQ(at.Shown().Chests, SlotState::COUNT - free);
             at.ExpectBothSidesToHold(at.Shown());
         }
     }},
    {"GoneBeforeTheEnd",
     [](InventorySyncTest& at) {
         at.CatchForContest();
         at.Player.End();
         InProcessServer::Pass(200);
         at.ExpectPrizeByMail();
     }},
    {"SilentAtTheEnd",
     [](InventorySyncTest& at) {
         at.CatchForContest();
         ScheduledItem contest = at.Game().ActivityManager().GetActivity()->Scheduling;
         at.Player.WaitFor([&] { return contest.IsFinished(at.Game().Time().UtcNow().AddSeconds(10)); }, 100);
         int letters = at.Letters();
         InProcessServer::Pass(15); // during this time, the client is frozen
         EXPECT_TRUE(at.Player.WaitFor([&] { return at.Letters() > letters; }, 5));
         const ActivityRef& results = at.Game().ActivityManager().GetActivities()[0];
         EXPECT_TRUE(results->Finalized && results->Reward.IsEmpty());
         at.ExpectPrizeByMail();
     }},
    {"ElsewhereAtTheEnd",
     [](InventorySyncTest& at) {
         at.Return([](server::Store& kept) { kept.Change("UPDATE users SET xp = 65535"); });
         at.CatchForContest();
         at.Game().ConnectToGameStage("gameStageAdventure2");
         ASSERT_TRUE(at.Player.WaitFor([&] {
             return at.Player.Game() && at.Game().GameParameters().GameStageConfig.Id == "gameStageAdventure2";
         }));
         int letters = at.Letters();
         EXPECT_TRUE(at.Player.WaitFor([&] { return at.Letters() > letters; }, 200));
         at.ExpectPrizeByMail();
     }},
    {"Midnight",
     [](InventorySyncTest& at) {
         at.Return([](server::Store& kept) { kept.Change("UPDATE missions SET progress = 1000000 WHERE day > 0"); });
         int count = at.Game().MissionManager().GetRedeemableCount();
         EXPECT_EQ(count, 3);
         PlayerTotals expected = at.Shown();
         at.Server.GoToMidnight(-TICKS_PER_SECOND);
         at.Player.Wait(3);
         ASSERT_TRUE(at.Trader.TakeRewards());
         expected.Cash += 4; // the second day's reward
         for (; count; --count) {
             EXPECT_EQ(at.Game().MissionManager().GetRedeemableCount(), count);
             ASSERT_TRUE(at.Trader.ClaimMissions());
             expected.Cash += 5;
             at.ExpectBothSidesToHold(expected);
         }
     }},
    {"AfterADayFarAhead", // the server's clock was 400 days ahead, and has been corrected
     [](InventorySyncTest& at) {
         PlayerTotals before = at.Shown();
         at.Return([](server::Store& kept) {
             kept.Change("UPDATE check_ins SET day = day + 400, streak = 4");
             kept.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) "
                         "SELECT uid, 0, ?, ?, 4000000000 FROM users WHERE true "
                         "ON CONFLICT DO UPDATE SET chest = excluded.chest, status = excluded.status, "
                         "unlock_time = excluded.unlock_time",
                         {CRC::CRC16("chestRare"), int(SlotStatus::Unlocking)});
         });
         EXPECT_EQ(at.Shown().Coins, before.Coins + 800);
         const ChestSlot* chest = at.Game().Player().ChestSlotsManager().GetSlot(0);
         EXPECT_LE(chest->UnlockEndTime->SecondsSince(at.Game().Time().UtcNow()), chest->UnlockDurationHours * 3600);
         at.Return();
         EXPECT_EQ(at.Shown().Coins, before.Coins + 800);
     }},
    {"AnOfferThatWasSold",
     [](InventorySyncTest& at) {
         at.Return([&](server::Store&) { PlayerTotals::Give(at.Server.Folder(), 100000); });
         uint64_t piece = at.Offers()[0].KitID;
         at.BuyFirstOffer();
         at.Sell(*at.Game().KitManager().Get(piece));
         EXPECT_EQ(std::ranges::count(at.Offers(), piece, &KitOffer::KitID), 0);
         at.BuyFirstOffer();
     }},
    {"AnOfferThatIsTooDear", // the player has to buy the missing coins first
     [](InventorySyncTest& at) {
         at.Return([&](server::Store&) { PlayerTotals::Give(at.Server.Folder(), 500, 20); });
         uint64_t piece = at.Offers()[0].KitID;
         at.AskForFirstOffer();
         at.Confirm();
         at.Trader.Tap(*at.Canvas().Peek()->Object().GetBelow<WidgetShopSectionItem>());
         at.Player.Wait(1);
         EXPECT_EQ(at.Shown().Coins, 3500);
         EXPECT_EQ(at.Offers()[0].KitID, piece);
         at.BuyFirstOffer();
     }},
    {"AnOfferAtMidnight",
     [](InventorySyncTest& at) {
         at.Return([&](server::Store&) { PlayerTotals::Give(at.Server.Folder(), 100000); });
         PlayerTotals expected = at.Shown();
         for (bool isQuick : {true, false}) { // true: the player buys before the new offers arrive
             at.AskForFirstOffer();
             OrvelButton* buy = at.Answer();
             ASSERT_TRUE(buy);
             at.Server.GoToMidnight(1);
             if (isQuick) buy->Trigger();
             at.Player.Wait(2);
             EXPECT_TRUE(dynamic_cast<ShopMenuView*>(at.Canvas().Peek())) << at.Canvas().Peek()->TypeName();
             at.Trader.Dismiss();
             at.Player.Wait(1);
             ASSERT_TRUE(at.Trader.TakeRewards());
             if (isQuick) { // the second day's reward, otherwise the third day's
                 expected.Cash += 4;
             } else {
                 expected.Coins += 400;
                 ++expected.Gear;
             }
             at.ExpectBothSidesToHold(expected);
             EXPECT_EQ(at.Offers().size(), 6u);
             auto isDaily = [](const Mission* mission) { return mission->Config.Kind == MissionKind::Daily; };
             EXPECT_EQ(std::ranges::count_if(at.Game().MissionManager().GetMissions(), isDaily), 3) << "only today's";
         }
     }},
    {"AnOfferBeforeTheDaysReward",
     [](InventorySyncTest& at) {
         Preferences::DeleteKey("PromoProfiles");
         at.ComeBackWith(7000, 4);
         ASSERT_TRUE(at.Player.WaitFor([&] {
             if (dynamic_cast<BaitOfferPopup*>(at.Canvas().Peek())) return true;
             if (!at.Trader.IsAtSea()) at.Trader.TouchWhatLeadsOn();
             return false;
         }));
         PlayerTotals expected = at.Shown();
         EXPECT_EQ(expected.Coins, 7000 + 800);
         expected.Cash -= at.Game().Databases().ProductDB().GetConfig("productShrimpOffer")->Cost.Amount;
         expected.Baits += 30;
         at.Player.Wait(1);
         at.Trader.Tap(*at.Canvas().Peek()->Object().GetBelow<WidgetShopSectionItem>());
         at.ExpectBothSidesToHold(expected);
     }},
    {"TheShopBeforeTheDaysReward", // the player can only afford the purchase with that reward
     [](InventorySyncTest& at) {
         int price = at.Game().Databases().ProductDB().GetConfig("productBaitSquid")->Cost.Amount;
         at.ComeBackWith(price - 500, 4, 2);
         int64_t gear = at.Shown().Gear;
         GameMenuContext& menus = at.Trader.Menus();
         menus.Shop().Show();
         menus.Shop().BuyProduct(*at.Game().Databases().ProductDB().GetConfig("productBaitSquid"));
         ASSERT_TRUE(at.Trader.Begin());
         at.Trader.Dismiss();
         ASSERT_TRUE(at.Trader.TakeRewards());
         EXPECT_EQ(at.Shown().Coins, 800 - 500);
         EXPECT_EQ(at.Shown().Gear, gear + 1); // from the chest in the third day's reward
         at.ExpectBothSidesToHold(at.Shown());
     }},
};
INSTANTIATE_TEST_SUITE_P(, BadMomentTest, testing::ValuesIn(BAD_MOMENTS),
                         [](auto& moment) { return std::string(moment.param.Name); });

}
}
