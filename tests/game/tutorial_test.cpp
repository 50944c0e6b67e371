// What new players are shown, and that it leaves them again.

#include "economy/goods/player_goods_manager.h"
#include "protocol/goods_messages.h"
#include "rewards_inventory/gear/choose_kit_type_menu_view.h"
#include "tests/game/angler.h"
#include "tutorial/player_tutorial_manager.h"
#include "tutorial/tutorial_menu_context.h"

namespace tidewake {
namespace {

struct TutorialTest : testing::Test {
    ScriptedPlayer player;
    Angler angler{player};

    TutorialMenuContext& Tutorial() { return angler.Menus().Tutorial(); }
    bool IsShown(TutorialID id) {
        return player.WaitFor([&] { return Tutorial().IsTutorialActive(id) && Tutorial().Canvas().Peek(); }, 20);
    }
};

TEST_F(TutorialTest, ANewPlayerLearnsToSteerToCastAndToReel) {
    server::ServerProcess server(OwnAddress(), {"--players", "0", "--tutorials", "on"});
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    auto hold = [&](Vec2 place, auto until) {
        bool isDone = player.WaitFor([&] { return DeviceInput::MoveTouch(1, place), until(); }, 20);
        DeviceInput::EndTouch(1);
        return isDone;
    };
    ASSERT_TRUE(IsShown(TutorialID::MoveBoat));
    player.Swipe({200, 500}, {400, 340}); // too early
    float x = angler.Boat().Position().X;
    EXPECT_TRUE(hold({40, 600}, [&] { return angler.Boat().Position().X < x - 4; }));
    EXPECT_TRUE(hold({500, 600}, [&] { return Tutorial().IsCompleted(TutorialID::MoveBoat); }));
    EXPECT_EQ(angler.Casts, 0);
    ASSERT_TRUE(IsShown(TutorialID::CastLine));
    player.Swipe({200, 500}, {400, 340});
    ASSERT_TRUE(IsShown(TutorialID::ReelIn));
    EXPECT_TRUE(hold({270, 250}, [&] { return Tutorial().IsCompleted(TutorialID::ReelIn); }));
    EXPECT_TRUE(IsShown(TutorialID::CastLineReminder));
}

TEST_F(TutorialTest, AHintGoesWithTheScreenThatItBelongsTo) {
    server::ServerProcess server;
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    NetworkMessageGoodsInventoryUpdate rich;
    rich.Type = GoodsType::Loot;
    rich.Inventory = {LootItem{LootID::Coin, 1000000}};
    player.Game()->Player().GoodsManager().OnGoodsInventoryUpdate(rich);
    for (int i = 0; i < 2; ++i) // the first one makes the lesson, and the next one its moment
        player.Game()->Player().TutorialManager().UpdateStates(~(1u << int(TutorialID::AttackUpgrade)));

    auto isPointedAt = [&](OrvelWidget& widget) { // lifted out of the dark
        return player.WaitFor([&] { return widget.Object().Layer() == int(OrvelSettings::UILayer::Tutorial); }, 3);
    };
    OrvelWidget& gear = *angler.Menus().HudView().KitButton;
    ASSERT_TRUE(isPointedAt(gear));
    angler.Tap(gear);
    player.Wait(0.5);
    auto* screen = dynamic_cast<ChooseKitTypeMenuView*>(angler.Menus().Canvas().Peek());
    ASSERT_TRUE(screen);
    EXPECT_TRUE(isPointedAt(*screen->GetGearButton(GoodsType::Rod)));
    angler.Dismiss();
    EXPECT_TRUE(isPointedAt(gear));
}

}
}
