// Purchases: confirming them, buying missing coins, and paying with ads.

#include "accounts_services/ads/game_ads_controller.h"
#include "economy/shop/player_shop_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "economy/shop/shop_widgets.h"
#include "engine/device/files.h"
#include "gamedata/game_databases.h"
#include "tests/game/angler.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

TEST(ShopTest, BuyingAsksForConfirmationOnceAndOffersCoinsIfThePlayerHasTooFew) {
    InProcessServer server;
    ScriptedPlayer player;
    Angler angler(player);
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    OrvelCanvas& canvas = angler.Menus().Canvas();
    angler.Menus().Shop().Show(ShopTab::Bait);
    player.Wait(0.5);
    std::vector<WidgetShopSectionItem*> shelf;
    canvas.Peek()->Object().ForEachBelow<WidgetShopSectionItem>([&](auto& tile) { shelf.push_back(&tile); });
    auto& squid = *shelf.at(1)->Object().GetBelow<OrvelButton>(); // not the first item, which is paid for with an ad
    squid.Trigger();                                              // with two fingers at once
    squid.Trigger();
    player.Wait(0.5);
    auto* question = dynamic_cast<WidgetShopConfirmation*>(canvas.Peek());
    ASSERT_TRUE(question);
    question->Object().ForEachBelow<OrvelButton>([](OrvelButton& button) {
        if (button.Label() && button.Label()->GetText() == "txt_shopConfirmationButton") button.Trigger();
    });
    player.Wait(0.5);
    auto* offer = dynamic_cast<LootMissingPopup*>(canvas.Peek());
    ASSERT_TRUE(offer) << "Open view: " << canvas.Peek()->TypeName();
    canvas.Close(*offer);
    player.Wait(0.5);
    EXPECT_TRUE(dynamic_cast<ShopMenuView*>(canvas.Peek())) << "Open view: " << canvas.Peek()->TypeName();

    // The price is red until the player can afford it.
    auto price = [&squid] {
        std::string last; // the price is below the tile's other texts
        squid.Object().ForEachBelow<OrvelLabel>([&last](OrvelLabel& label) { last = label.GetText(); });
        return last;
    };
    EXPECT_TRUE(price().starts_with("<color=")) << price();
    const GoodsItem coins = LootItem{LootID::Coin, 10000};
    player.Game()->Player().GoodsManager().Grant(coins);
    player.Game()->Player().GoodsManager().Show(coins);
    EXPECT_FALSE(price().starts_with("<color=")) << price();

    // The player gets a free chest for watching an ad. The next free chest is available only after a pause, even if the
    // game restarts.
    angler.Menus().Shop().BuyProduct(
        *player.Game()->Databases().ProductDB().GetConfig(ProductDatabase::AdWatchGearOfferID));
    ASSERT_TRUE(player.Tap("txt_adClose"));
    angler.Menus().Ads().ShowPlacement("adPlacementGearChest", 0); // the next ad is still loading
    player.Frame();
    ASSERT_TRUE(player.FindButton("txt_adLoadingCancel"));
    player.FindButton("txt_adLoadingCancel")->Trigger();
    player.Wait(1);
    EXPECT_FALSE(player.FindButton("txt_adLoadingCancel") || angler.FindLabel("txt_adSecondsLeft"));
    EXPECT_TRUE(player.Game()->Player().ShopManager().IsFreeChestCooldownActive());
    player.StartAgain();
    ASSERT_TRUE(angler.Begin());
    EXPECT_TRUE(player.Game()->Player().ShopManager().IsFreeChestCooldownActive());

    // Dates that were saved while the clock was wrong don't block free chests and ads.
    player.End();
    Preferences::SetString("FreeChestDate", "9001-01-01T00:00:00Z");
    Preferences::SetString("PlacementProfiles", R"({"_resetTimeString":"9001-01-01T00:00:00Z",
        "Profiles":[{"PlacementId":"adPlacementShrimp","ViewsRemaining":0}]})");
    player.Begin();
    ASSERT_TRUE(angler.Begin());
    EXPECT_FALSE(player.Game()->Player().ShopManager().IsFreeChestCooldownActive());
    EXPECT_GT(angler.Menus().Ads().GetRemainingView("adPlacementShrimp"), 0);
}

}
}
