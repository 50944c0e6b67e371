// A day of trade: after every step the player's screen and the server's books say the same, and each gain was shown
// once.

#include "economy/shop/player_shop_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "engine/log.h"
#include "rewards_inventory/gear/kit_inventory_menu_view.h"
#include "rewards_inventory/gear/kit_popups.h"
#include "rewards_inventory/gear/kit_widgets.h"
#include "tests/game/angler.h"
#include "tests/game/books.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

struct BooksTest : testing::Test {
    LogCapture Log;
    ServedWorld Server;
    ScriptedPlayer Player;
    Angler Trader{Player};
    std::map<std::string, int> Opened; // views, by type

    GameContext& Game() { return *Player.Game(); }
    OrvelCanvas& Canvas() { return Trader.Menus().Canvas(); }
    Books Shown() { return Books::Shown(Game()); }
    // That the server told another amount than was shown
    int Corrections() {
        int count = 0;
        for (size_t at = 0; (at = Log.Text().find("has a delta of", at)) != std::string::npos; ++at) ++count;
        return count;
    }
    void ExpectBothSidesToHold(const Books& expected) {
        EXPECT_TRUE(Player.WaitFor([&] { return Books::Kept(Server.Folder()) == expected; }, 10))
            << "kept " << Books::Kept(Server.Folder()) << "\nnot  " << expected;
        Player.Wait(0.5);
        EXPECT_EQ(Shown(), expected);
    }
    void Confirm() { // with the button of the popup on top
        Player.Wait(0.5);
        auto* question = dynamic_cast<KitDetailsPopup*>(Canvas().Peek());
        ASSERT_TRUE(question) << Canvas().Peek()->TypeName();
        std::vector<OrvelButton*> buttons;
        question->Object().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
            if (button.Label() && !button.Label()->GetText().empty()) buttons.push_back(&button);
        });
        ASSERT_EQ(buttons.size(), 1u);
        Trader.Tap(*buttons[0]);
        Player.Wait(0.5);
        EXPECT_NE(Canvas().Peek(), question);
    }
    void BuyFirstOffer() {
        const ShopGearOffer* offer = Game().Player().ShopManager().GetGearOffer();
        ASSERT_TRUE(offer && !offer->Offers.empty());
        KitOffer first = offer->Offers[0];
        Books expected = Shown();
        expected.Coins -= first.Config->Cost.Amount;
        ++expected.Gear;
        Trader.Menus().Shop().Show(ShopTab::Gear);
        Player.Wait(0.5);
        OrvelLabel* tile = Trader.FindLabel(Game().KitManager().Get(first.KitID)->GearConfig().TitleId());
        ASSERT_TRUE(tile);
        Trader.Tap(*tile);
        Confirm();
        ExpectBothSidesToHold(expected);
        auto isInShop = [&] { return dynamic_cast<ShopMenuView*>(Canvas().Peek()) != nullptr; };
        ASSERT_TRUE(Player.WaitFor([&] { return !isInShop(); }, 5)); // the new piece is shown
        ASSERT_TRUE(Player.WaitFor(
            [&] {
                if (OrvelLabel* goOn = Trader.FindLabel("txt_lootBoxContinueButton")) Trader.Tap(*goOn);
                return isInShop();
            },
            10));
        Trader.Dismiss();
    }
    void SellSpareRod() {
        Trader.Tap(*Trader.Menus().HudView().KitButton);
        Player.Wait(0.5);
        const Kit* worn = Game().KitManager().GetMyLoadout()->GetKit(GoodsType::Rod);
        auto choose = [&](auto matches) {
            Player.Stage().Root().ForEachBelow<KitInventoryButton>([&](KitInventoryButton& button) {
                if (matches(*button.Kit)) button.Trigger();
            });
            Player.Wait(0.5);
        };
        choose([&](const Kit& kit) { return &kit == worn; });
        auto* inventory = dynamic_cast<KitInventoryMenuView*>(Canvas().Peek());
        ASSERT_TRUE(inventory) << Canvas().Peek()->TypeName();
        const Kit* sold = nullptr;
        choose([&](const Kit& kit) {
            bool isSpare = !sold && &kit != worn && kit.GearConfig().HashedId() == worn->GearConfig().HashedId();
            if (isSpare) sold = &kit;
            return isSpare;
        });
        ASSERT_TRUE(sold);
        Books expected = Shown();
        expected.Coins += sold->GetSellReward().Amount;
        --expected.Gear;
        Trader.Tap(*inventory->Object().GetBelow<KitInventoryDetailsBoxWidget>()->SellButton);
        Confirm();
        ExpectBothSidesToHold(expected);
        Trader.Dismiss();
        Trader.Dismiss();
    }
};

TEST_F(BooksTest, BothSidesAgreeAndEachGainIsShownOnce) {
    constexpr int LEVEL_5 = 26; // experience
    ASSERT_TRUE(Player.SignInAsGuest() && Trader.Begin());
    Player.End();
    Books::Give(Server.Folder(), 100000);
    {
        server::Store kept(Server.Folder() + "/server.db");
        kept.Change("UPDATE users SET xp = ?", {LEVEL_5 - 1});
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

    // A mission that was reached before is there at once, and says so.
    EXPECT_EQ(Game().MissionManager().GetRedeemableCount(), 1);
    Books expected = Shown();
    ++expected.Cash;
    ASSERT_TRUE(Trader.ClaimMissions());
    ExpectBothSidesToHold(expected);

    BuyFirstOffer();
    SellSpareRod();
    EXPECT_EQ(Corrections(), 0);

    // Raising a fish brings a point of experience, which is all that the next level wants. It comes with the next
    // catch.
    constexpr int COST = 15;
    expected = Shown();
    expected.Coins -= COST;
    ++expected.Cash;
    OrvelLabel* raise = Trader.FindLabel("txt_upgradeFishButtonQuickLink");
    ASSERT_TRUE(raise);
    Trader.Tap(*raise);
    ExpectBothSidesToHold(expected);
    EXPECT_EQ(Corrections(), 2); // coins and cash: the client only hears of them

    // The catch brings the fifth level and that the pass. Only then the levels pay more.
    ASSERT_TRUE(Trader.Land() && Trader.TakeRewards());
    Player.Wait(2); // the level's gear chest opens by itself
    ASSERT_TRUE(Trader.TakeRewards());
    ExpectBothSidesToHold(Shown());
    EXPECT_EQ(Corrections(), 2);
    EXPECT_EQ(Shown().Passes, 1);
    EXPECT_TRUE(Game().IsVIP());
    EXPECT_EQ(Shown().Cash, expected.Cash + 10);
    EXPECT_EQ(std::pair(Opened["LevelUpMenuView"], Opened["RewardMenuView"]), std::pair(1, 1));
}

}
}
