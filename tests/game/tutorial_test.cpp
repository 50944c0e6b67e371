// What new players are shown, and that it leaves them again.

#include "common/enum_util.h"
#include "economy/goods/player_goods_manager.h"
#include "fishing/fish_book/player_fish_book.h"
#include "fishing/fish/fish_entity.h"
#include "protocol/goods_messages.h"
#include "rewards_inventory/fish_book/fish_book_menu_view.h"
#include "rewards_inventory/fish_book/fish_details_views.h"
#include "rewards_inventory/gear/choose_kit_type_menu_view.h"
#include "server/store.h"
#include "tests/game/angler.h"
#include "tests/game/books.h"
#include "tutorial/player_tutorial_manager.h"
#include "tutorial/tutorial_menu_context.h"
#include "ui/orvel_icon.h"

namespace tidewake {
namespace {

struct TutorialTest : testing::Test {
    ScriptedPlayer player;
    Angler angler{player};

    ~TutorialTest() override { Clock::SetRate(1); }
    TutorialMenuContext& Tutorial() { return angler.Menus().Tutorial(); }
    bool IsShown(TutorialID id) {
        return player.WaitFor([&] { return Tutorial().IsTutorialActive(id) && Tutorial().Canvas().Peek(); }, 20);
    }
    bool IsPointedAt(OrvelWidget& widget) { // lifted out of the dark
        return player.WaitFor([&] { return widget.Object().Layer() == int(OrvelSettings::UILayer::Tutorial); }, 3);
    }
    void BecomeRichAndLearn(TutorialID lesson) {
        player.WaitFor([&] { return Tutorial().IsCompleted(lesson); }); // as the server has it
        player.Wait(0.5);
        NetworkMessageGoodsInventoryUpdate rich;
        rich.Type = GoodsType::Loot;
        rich.Inventory = {LootItem{LootID::Coin, 1000000}};
        player.Game()->Player().GoodsManager().OnGoodsInventoryUpdate(rich);
        for (int i = 0; i < 2; ++i) // the first one makes the lesson, and the next one its moment
            player.Game()->Player().TutorialManager().UpdateStates(~(1u << int(lesson)));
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
    server::Store store(server.Folder() + "/server.db"); // the statistics know lessons one by one
    EXPECT_FALSE(
        store.Select("SELECT 1 FROM analytics WHERE event LIKE '%\"Game.Tutorial.TutorialCastLineView\"%'").empty());
}

// Does what the lesson on the screen shows, and nothing else.
struct ObedientPlayer {
    Angler& Fisher;
    ScriptedPlayer& Player = Fisher.Player;

    TutorialID Shown() {
        TutorialMenuContext& lessons = Fisher.Menus().Tutorial();
        for (TutorialID id : EnumUtil::Values<TutorialID>())
            if (lessons.IsTutorialActive(id) && lessons.Canvas().Peek()) return id;
        return TutorialID::None;
    }
    Vec2 Hand() {
        return Fisher.Menus().Tutorial().Canvas().Peek()->Object().GetBelow<OrvelIcon>()->GetScreenPosition();
    }
    void Hold() {
        TutorialID lesson = Shown();
        Vec2 place = Hand();
        auto isOver = [&] { return Shown() != lesson || (Hand() - place).Length() > 100; }; // now it is elsewhere
        Player.WaitFor([&] { return DeviceInput::MoveTouch(1, place), isOver(); }, 10);
        DeviceInput::EndTouch(1);
        Player.Wait(0.1);
    }
    void Obey() {
        switch (Shown()) {
        case TutorialID::None: return Player.Frame();
        case TutorialID::CastLine:
        case TutorialID::CastLineReminder: Player.Swipe({200, 500}, {400, 340}); return Player.Wait(0.5);
        case TutorialID::MoveBoat:
        case TutorialID::ReelIn:
        case TutorialID::ReelInReminder: return Hold();
        case TutorialID::FishFight: Player.Tap("txt_tutorialFishFightContinue"); return;
        default: Player.Tap("txt_tutorialLineBreakContinue");
        }
    }
};

TEST_F(TutorialTest, AnObedientNewcomerSeesTheFirstFishBiteAndHasItOnThePhoto) {
    server::ServerProcess server(OwnAddress(), {"--players", "3", "--tutorials", "on", "--speed", "4"});
    Clock::SetRate(4);
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    ObedientPlayer newcomer{angler};
    bool isSeen = false, isOnPhoto = false;
    player.Game()->EntityManager().Events().EntityMessageEvent.Join(angler, [&](const EntityMessage& message) {
        if (auto* hooked = message.As<EMFishHooked>(); hooked && hooked->Hook->IsMaster())
            isSeen = hooked->Fish->IsVisible();
        auto* home = message.As<EMHookCollected>();
        auto* fish = home ? dynamic_cast<FishEntity*>(home->Hook->HookedEntity()) : nullptr;
        if (fish) isOnPhoto = fish->IsVisible();
    });
    for (double end = player.Stage().Time().Real + 120; !angler.Catches && player.Stage().Time().Real < end;)
        newcomer.Obey();
    EXPECT_EQ(angler.Catches, 1);
    EXPECT_EQ(angler.Bites, 1);
    EXPECT_EQ(angler.Casts, 2);
    EXPECT_TRUE(isSeen);
    EXPECT_TRUE(isOnPhoto);
}

TEST_F(TutorialTest, AHintGoesWithTheScreenThatItBelongsTo) {
    server::ServerProcess server;
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    BecomeRichAndLearn(TutorialID::AttackUpgrade);
    OrvelWidget& gear = *angler.Menus().HudView().KitButton;
    ASSERT_TRUE(IsPointedAt(gear));
    angler.Tap(gear);
    player.Wait(0.5);
    auto* screen = dynamic_cast<ChooseKitTypeMenuView*>(angler.Menus().Canvas().Peek());
    ASSERT_TRUE(screen);
    EXPECT_TRUE(IsPointedAt(*screen->GetGearButton(GoodsType::Rod)));
    angler.Dismiss();
    EXPECT_TRUE(IsPointedAt(gear));
}

TEST_F(TutorialTest, TheWayToTheFishBookLeadsThroughTheMenu) {
    server::ServerProcess server;
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    player.Game()->Player().FishBook().Sync({{.HashedId = CRC::CRC16("fishGoldfish"), .Scale = 1.2f, .Count = 5}});
    BecomeRichAndLearn(TutorialID::LevelUpFish);
    GameHudView& hud = angler.Menus().HudView();
    Tutorial().OnTutorialReady(TutorialID::LevelUpFish);
    for (OrvelWidget* step : {hud.PauseButton, hud.FishbookButton}) { // the second one lies under the open menu
        ASSERT_TRUE(IsPointedAt(*step));
        angler.Tap(*step);
        player.Wait(0.5);
    }
    EXPECT_FALSE(hud.IsPauseMenuVisible());
    auto* book = dynamic_cast<FishBookMenuView*>(angler.Menus().Canvas().Peek());
    ASSERT_TRUE(book);
    EXPECT_TRUE(IsPointedAt(*book->GetUpgradableFishWidget()));
}

TEST_F(TutorialTest, TheFishToRaiseCanBeTouched) {
    server::ServerProcess server;
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    player.End();
    Books::Give(server.Folder(), 1000);
    server::Store kept(server.Folder() + "/server.db");
    kept.Change("UPDATE users SET last_stage = 'gameStageAdventure1'");
    // The turtle completes a collection, and the book opens there; the goldfish costs less, and is far above.
    for (auto [fish, count] : {std::pair{"fishGoldfish", 10}, {"fishSeaTurtle", 1}})
        kept.Change("INSERT INTO fish_book SELECT uid, ?, 1500000, ?, 0 FROM users", {CRC::CRC16(fish), count});
    player.Begin();
    ASSERT_TRUE(angler.Begin() && angler.TakeRewards());
    for (int i = 0; i < 2; ++i)
        player.Game()->Player().TutorialManager().UpdateStates(~(1u << int(TutorialID::LevelUpFish)));

    OrvelCanvas& canvas = angler.Menus().Canvas();
    angler.Tap(*angler.Menus().HudView().FishbookButton);
    player.Wait(0.5);
    auto* book = dynamic_cast<FishBookMenuView*>(canvas.Peek());
    ASSERT_TRUE(book && book->GetUpgradableFishWidget());
    OrvelWidget& fish = *book->GetUpgradableFishWidget();
    ASSERT_TRUE(player.WaitFor([&] { return fish.Object().Layer() == int(OrvelSettings::UILayer::Tutorial); }, 3));
    player.Wait(0.5);
    angler.Tap(fish);
    EXPECT_TRUE(player.WaitFor([&] { return dynamic_cast<FishBookUpgradeMenuView*>(canvas.Peek()); }, 3));
}

}
}
