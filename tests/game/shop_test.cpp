// A purchase, from the shelf on.

#include "economy/shop/player_shop_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "economy/shop/shop_widgets.h"
#include "fishing/gear/kit_manager.h"
#include "rewards_inventory/gear/kit_inventory_menu_view.h"
#include "rewards_inventory/gear/kit_popups.h"
#include "rewards_inventory/gear/kit_widgets.h"
#include "tests/game/angler.h"
#include "tests/game/books.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

TEST(ShopTest, AsksOnceAndOffersCoinsToWhoIsShort) {
    server::ServerProcess server(OwnAddress(), {"--players", "0"});
    ScriptedPlayer player;
    Angler angler(player);
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    OrvelCanvas& canvas = angler.Menus().Canvas();
    angler.Menus().Shop().Show(ShopTab::Bait);
    player.Wait(0.5);
    auto& shrimp = *player.Stage().Root().GetBelow<WidgetShopSectionItem>()->Object().GetBelow<OrvelButton>();
    shrimp.Trigger(); // by two fingers
    shrimp.Trigger();
    player.Wait(0.5);
    auto* question = dynamic_cast<WidgetShopConfirmation*>(canvas.Peek());
    ASSERT_TRUE(question);
    question->Object().ForEachBelow<OrvelButton>([](OrvelButton& button) {
        if (button.Label() && button.Label()->GetText() == "txt_shopConfirmationButton") button.Trigger();
    });
    player.Wait(0.5);
    auto* offer = dynamic_cast<LootMissingPopup*>(canvas.Peek());
    ASSERT_TRUE(offer) << canvas.Peek()->TypeName();
    canvas.Close(*offer);
    player.Wait(0.5);
    EXPECT_TRUE(dynamic_cast<ShopMenuView*>(canvas.Peek())) << canvas.Peek()->TypeName();
}

TEST(ShopTest, GearIsBoughtAndSoldAgain) {
    server::ServerProcess server(OwnAddress(), {"--players", "0"});
    ScriptedPlayer player;
    Angler angler(player);
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    player.End();
    Books::Give(server.Folder(), 100000);
    player.Begin();
    ASSERT_TRUE(angler.Begin() && angler.TakeRewards());
    KitManager& kits = player.Game()->KitManager();
    OrvelCanvas& canvas = angler.Menus().Canvas();
    auto confirm = [&] { // with the button of the popup on top
        player.Wait(0.5);
        auto* question = dynamic_cast<KitDetailsPopup*>(canvas.Peek());
        ASSERT_TRUE(question) << canvas.Peek()->TypeName();
        std::vector<OrvelButton*> buttons;
        question->Object().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
            if (button.Label() && !button.Label()->GetText().empty()) buttons.push_back(&button);
        });
        ASSERT_EQ(buttons.size(), 1u);
        angler.Tap(*buttons[0]);
        player.Wait(0.5);
        EXPECT_NE(canvas.Peek(), question);
    };
    auto expectBothSidesToHold = [&](int owned) {
        EXPECT_EQ(kits.GetInventory().size(), size_t(owned));
        auto kept = [&] {
            return server::Store(server.Folder() + "/server.db")
                .Select("SELECT COUNT(*) FROM kits WHERE uid <> ''")[0]
                .Number(0);
        };
        EXPECT_TRUE(player.WaitFor([&] { return kept() == owned; }, 10)) << kept();
        EXPECT_EQ(Books::Kept(server.Folder()), Books::Shown(*player.Game()));
    };

    angler.Menus().Shop().Show(ShopTab::Gear);
    player.Wait(0.5);
    auto owned = int(kits.GetInventory().size());
    int64_t coins = Books::Shown(*player.Game()).Coins;
    const ShopGearOffer* offer = player.Game()->Player().ShopManager().GetGearOffer();
    ASSERT_TRUE(offer && !offer->Offers.empty());
    std::vector<KitOffer> offers = offer->Offers;
    OrvelLabel* tile = angler.FindLabel(kits.Get(offers[0].KitID)->GearConfig().TitleId());
    ASSERT_TRUE(tile);
    angler.Tap(*tile);
    confirm();
    EXPECT_LT(Books::Shown(*player.Game()).Coins, coins);
    expectBothSidesToHold(owned + 1);
    auto mine = std::ranges::find_if(offers, [&](auto& kit) { return kits.IsMine(*kits.Get(kit.KitID)); });
    ASSERT_NE(mine, offers.end());
    Kit& bought = *kits.Get(mine->KitID);
    auto isInShop = [&] { return dynamic_cast<ShopMenuView*>(canvas.Peek()) != nullptr; };
    ASSERT_TRUE(player.WaitFor([&] { return !isInShop(); }, 5)); // the new piece is shown
    ASSERT_TRUE(player.WaitFor(
        [&] {
            if (OrvelLabel* goOn = angler.FindLabel("txt_lootBoxContinueButton")) angler.Tap(*goOn);
            return isInShop();
        },
        10));
    angler.Dismiss();

    angler.Tap(*angler.Menus().HudView().KitButton);
    player.Wait(0.5);
    player.Stage().Root().ForEachBelow<KitInventoryButton>([&](KitInventoryButton& worn) {
        if (worn.Kit->GearConfig().Type == bought.GearConfig().Type) worn.Trigger();
    });
    player.Wait(0.5);
    auto* inventory = dynamic_cast<KitInventoryMenuView*>(canvas.Peek());
    ASSERT_TRUE(inventory) << canvas.Peek()->TypeName();
    inventory->Object().ForEachBelow<KitInventoryButton>([&](KitInventoryButton& button) {
        if (button.Kit == &bought) button.Trigger();
    });
    player.Wait(0.5);
    coins = Books::Shown(*player.Game()).Coins;
    angler.Tap(*inventory->Object().GetBelow<KitInventoryDetailsBoxWidget>()->SellButton);
    confirm();
    EXPECT_GT(Books::Shown(*player.Game()).Coins, coins);
    expectBothSidesToHold(owned);
}

}
}
