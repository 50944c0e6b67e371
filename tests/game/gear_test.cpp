// The player's gear inventory, and how gear looks at sea.

#include "common/crc.h"
#include "engine/render/sprite_renderer.h"
#include "fishing/fisher/fisher_controller.h"
#include "rewards_inventory/gear/choose_kit_type_menu_view.h"
#include "rewards_inventory/gear/kit_inventory_menu_view.h"
#include "tests/game/angler.h"
#include "tests/game/player_totals.h"

namespace tidewake {
namespace {

TEST(GearTest, IsNoLongerNewOnceItHasBeenSelectedOrPutOn) {
    InProcessServer server;
    ScriptedPlayer player;
    Angler angler(player);
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    uint16_t hat = player.Game()->KitManager().GetMyLoadout()->GetKit(GoodsType::Hat)->GearConfig().HashedId();
    player.End();
    for (int i = 0; i < 4; ++i)
        server::Store(server.Folder() + "/server.db")
            .Change("INSERT INTO kits (uid, gear, effects, attributes) SELECT uid, ?, '', ? FROM users",
                    {hat, int(KitAttributeFlag::New)});
    player.Begin();
    ASSERT_TRUE(angler.Begin() && angler.TakeRewards());

    KitManager& kits = player.Game()->KitManager();
    angler.Menus().KitMenu().ShowChooseKitTypeMenu();
    static_cast<ChooseKitTypeMenuView*>(angler.Menus().Canvas().Peek())->KitClickedEvent.Raise(GoodsType::Hat);
    player.Wait(0.5);
    auto* shelf = dynamic_cast<KitInventoryMenuView*>(angler.Menus().Canvas().Peek());
    ASSERT_TRUE(shelf);
    auto hats = [&] {
        std::vector<KitInventoryButton*> all;
        shelf->Object().ForEachBelow<KitInventoryButton>([&](KitInventoryButton& one) { all.push_back(&one); });
        return all;
    };
    // Sells the last hat in the list. The list then selects the previous hat, which stays marked as new until it is
    // tapped.
    auto sellsLast = [&] {
        hats().back()->Trigger();
        ASSERT_TRUE(hats().back()->Kit->Sell());
        player.Wait(0.5);
    };
    sellsLast();
    EXPECT_EQ(kits.GetNewKitCount(GoodsType::Hat), 3);
    hats().back()->Trigger();
    EXPECT_EQ(kits.GetNewKitCount(GoodsType::Hat), 2);
    sellsLast();
    shelf->EquipEvent.Raise(*hats().back()->Kit);
    EXPECT_EQ(kits.GetNewKitCount(GoodsType::Hat), 1);
}

TEST(GearTest, KeepsItsColoursWhileItGlows) {
    InProcessServer server;
    ScriptedPlayer player;
    Angler angler(player);
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    player.End();
    server::Store(server.Folder() + "/server.db")
        .Change("UPDATE kits SET effects = effects || ? WHERE id IN (SELECT kit FROM worn WHERE slot = ?)",
                {std::to_string(CRC::CRC16("effectGlowAurora")) + ":1 ", int(GoodsType::Hat)});
    player.Begin();
    ASSERT_TRUE(angler.Begin());
    SceneObject& hat = *angler.Boat().Fisher()->Object().FindBelow("hat");
    EXPECT_TRUE(hat.FindBelow("Glow"));
    EXPECT_EQ(hat.Get<SpriteRenderer>()->Tint(), WHITE); // as in menus, where gear doesn't glow
}

}
}
