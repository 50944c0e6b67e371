// Tests the lessons that appear when the player can do something new. They point at the next button to tap, and
// disappear with the screen that they belong to.

#include "accounts_services/friends/friends_menu.h"
#include "app/session/entities/decorator_manager.h"
#include "economy/goods/player_goods_manager.h"
#include "engine/render/sprite_renderer.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fish_book/player_fish_book.h"
#include "gamedata/game_databases.h"
#include "hud/widget_hud_avatar_tray.h"
#include "hud/widgets/popups.h"
#include "hud/widgets/toast_notifications.h"
#include "protocol/goods_messages.h"
#include "rewards_inventory/fish_book/fish_book_menu_view.h"
#include "rewards_inventory/fish_book/fish_details_views.h"
#include "rewards_inventory/gear/choose_kit_type_menu_view.h"
#include "server/store.h"
#include "tests/game/angler.h"
#include "tests/game/player_totals.h"
#include "tutorial/player_tutorial_manager.h"
#include "tutorial/tutorial_menu_context.h"

namespace tidewake {
namespace {

struct TutorialTest : testing::Test {
    InProcessServer server;
    ScriptedPlayer player;
    Angler angler{player};

    TutorialMenuContext& Tutorial() { return angler.Menus().Tutorial(); }
    bool IsHighlighted(OrvelWidget& widget) { // true if the widget is drawn above the darkened screen
        return widget.Object().Layer() == int(OrvelSettings::UILayer::Tutorial);
    }
    bool IsPointedAt(OrvelWidget& widget) {
        return player.WaitFor([&] { return IsHighlighted(widget); }, 3);
    }
    void SetCoins(int amount) {
        NetworkMessageGoodsInventoryUpdate coins;
        coins.Type = GoodsType::Loot;
        coins.Inventory = {LootItem{LootID::Coin, amount}};
        player.Game()->Player().GoodsManager().OnGoodsInventoryUpdate(coins);
    }
    void GiveCoinsAndRestartLesson(TutorialID lesson) {
        player.WaitFor([&] { return Tutorial().IsCompleted(lesson); }); // on this server, all lessons are completed
        player.Wait(0.5);
        SetCoins(1000000);
        for (int i = 0; i < 2; ++i) // the first update creates the lesson, the second one can start it
            player.Game()->Player().TutorialManager().UpdateStates(~(1u << int(lesson)));
    }
};

TEST_F(TutorialTest, HintsPointOnlyAtWhatIsOnTheCurrentScreen) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    GiveCoinsAndRestartLesson(TutorialID::AttackUpgrade);
    OrvelWidget& gear = *angler.Menus().HudView().KitButton;
    ASSERT_TRUE(IsPointedAt(gear));
    angler.Tap(gear);
    player.Wait(0.5);
    auto* screen = dynamic_cast<ChooseKitTypeMenuView*>(angler.Menus().Canvas().Peek());
    ASSERT_TRUE(screen);
    EXPECT_TRUE(IsPointedAt(*screen->GetGearButton(GoodsType::Rod)));
    angler.Dismiss();
    EXPECT_TRUE(IsPointedAt(gear));
    angler.Menus().HudView().ChatWindow->SetVisible(true);
    player.Wait(0.5);
    EXPECT_FALSE(IsHighlighted(gear)) << "The button is highlighted although the chat covers it";
}

TEST_F(TutorialTest, ABiteOnAnotherPlayersHookDoesNotCloseTheTutorialHint) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    GiveCoinsAndRestartLesson(TutorialID::Dash);
    GameContext& game = *player.Game();
    game.Localization().SetLanguage(Language::French); // longer than English
    Tutorial().OnTutorialReady(TutorialID::Dash);
    player.Wait(0.1);
    auto* hint = Tutorial().Canvas().Peek()->Object().GetBelow<OrvelLabel>();
    EXPECT_GT(hint->GetTextRenderer()->GetTextMesh().FittedSize(), 10)
        << "The French text of the hint is too small to read";
    HookEntity& own = *angler.Boat().Hook();
    auto& others = HookEntity::Create(game, game.Object(), {}, 1000000, own.OwnerId() + 1, own.Bait());
    FishEntity* fish = nullptr;
    ASSERT_TRUE(player.WaitFor([&] { return fish = game.Object().GetBelow<FishEntity>(); }));
    for (HookEntity* hook : {&others, &own}) {
        game.EntityManager().Events().EntityMessageEvent.Raise(EMFishHooked(*hook, *fish, 0, 0, false, 0));
        EXPECT_EQ(Tutorial().IsTutorialActive(TutorialID::Dash), hook == &others);
    }
}

// The fish rests until the player has completed the lesson. If the lesson did not come back after a popup had hidden
// it, the fish would never fight.
TEST_F(TutorialTest, TheLessonAboutFightsComesBackAfterAPopup) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    GiveCoinsAndRestartLesson(TutorialID::FishFight);
    ASSERT_TRUE(angler.WaitForBite());
    for (bool isFirst : {true, false}) { // first a popup delays the lesson, then another one hides it
        MessagePopup::Show(angler.Menus().Canvas(), "", "");
        if (isFirst) player.Game()->EntityManager().Send(EMLineStrain(*angler.Boat().Hook(), angler.Boat(), true));
        EXPECT_FALSE(Tutorial().IsTutorialActive(TutorialID::FishFight));
        player.Wait(0.5);
        angler.Dismiss();
        EXPECT_TRUE(Tutorial().IsTutorialActive(TutorialID::FishFight));
    }
}

// While players learn to reel, fish are invisible. The hooks that are stuck in them must be invisible, too.
TEST_F(TutorialTest, AHookStuckInAnInvisibleFishIsAlsoInvisible) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    constexpr uint32_t FISH = 1000000, HOOK = FISH + 1;
    GameContext& game = *player.Game();
    game.EntityManager().FishSpawn({.EntityId = FISH, .Type = CRC::CRC16("fishGoldfish")});
    game.DecoratorManager().SpawnDecorator({.DecoratorId = HOOK, .ParentId = FISH, .Kind = DecoratorKind::Hook});
    EXPECT_EQ(game.DecoratorManager().FindDecorator(HOOK)->Object().GetBelow<SpriteRenderer>()->Alpha(), 0);
}

TEST_F(TutorialTest, TheLessonAboutLevelsLeadsThroughTheMenuToTheFishBook) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    PlayerFishBook& entries = player.Game()->Player().FishBook();
    entries.Sync({{.HashedId = CRC::CRC16("fishPerch"), .Scale = 1.2f, .Count = 5}});
    GiveCoinsAndRestartLesson(TutorialID::LevelUpFish);
    SetCoins(2000000);
    player.Wait(0.5);
    EXPECT_FALSE(Tutorial().IsTutorialActive(TutorialID::LevelUpFish))
        << "The lesson starts for a fish that this stage's fish book does not show";
    entries.Sync({{.HashedId = CRC::CRC16("fishGoldfish"), .Scale = 1.2f, .Count = 5}});
    GameHudView& hud = angler.Menus().HudView();
    Tutorial().OnTutorialReady(TutorialID::LevelUpFish);
    ASSERT_TRUE(IsPointedAt(*hud.PauseButton));
    OrvelLabel* raise = angler.FindLabel("txt_upgradeFishButtonQuickLink");
    ASSERT_TRUE(raise);
    angler.Tap(*raise); // during a lesson, buttons that cost something don't react
    EXPECT_EQ(angler.FindLabel("txt_upgradeFishButtonQuickLink"), raise);
    auto& notices = NewChild<ToastNotificationController>(angler.Menus()).Setup(angler.Menus(), *hud.Toasts);
    notices.MaybeShowToast(ToastNotificationWidget::Create("", "", "Icons/iconMissionPrefab"));
    player.Wait(1); // until the notice covers the menu button
    // First, the lesson opens the menu. Then it lifts the fish book button, which the open menu would cover.
    for (OrvelWidget* step : {hud.PauseButton, hud.FishbookButton}) {
        ASSERT_TRUE(IsPointedAt(*step));
        angler.Tap(*step);
        player.Wait(0.5);
        EXPECT_FALSE(IsHighlighted(*step));
    }
    EXPECT_FALSE(hud.IsPauseMenuVisible());
    auto* book = dynamic_cast<FishBookMenuView*>(angler.Menus().Canvas().Peek());
    ASSERT_TRUE(book);
    EXPECT_TRUE(IsPointedAt(*book->GetUpgradableFishWidget()));
}

TEST_F(TutorialTest, PlayersWhoLevelUpAFishAfterTheLessonAreNotRemindedToDoSo) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    for (bool hasRaised : {true, false}) {
        GiveCoinsAndRestartLesson(TutorialID::LevelUpFishReminder);
        if (hasRaised) angler.Menus().Events.FishUpgradedEvent.Raise({});
        player.Game()->Player().FishBook().Sync({{.HashedId = CRC::CRC16("fishGoldfish"), .Scale = 1.2f, .Count = 5}});
        SetCoins(2000000 + hasRaised);
        player.Wait(0.5);
        EXPECT_EQ(Tutorial().IsTutorialActive(TutorialID::LevelUpFishReminder), !hasRaised);
    }
}

TEST_F(TutorialTest, TheReminderToLevelUpFishAppearsEvenIfThePlayerLevelledOneUpDuringTheLesson) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    GiveCoinsAndRestartLesson(TutorialID::LevelUpFish);
    PlayerTutorialManager& lessons = player.Game()->Player().TutorialManager();
    uint32_t reminder = 1u << int(TutorialID::LevelUpFishReminder);
    lessons.UpdateStates(~(reminder | 1u << int(TutorialID::LevelUpFish)));
    angler.Menus().Events.FishUpgradedEvent.Raise({});
    lessons.UpdateStates(~reminder);
    Tutorial().OnTutorialReady(TutorialID::LevelUpFishReminder);
    EXPECT_TRUE(Tutorial().IsTutorialActive(TutorialID::LevelUpFishReminder));
}

TEST_F(TutorialTest, TappingALessonsButtonPressesNothingBelowIt) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    GameHudView& hud = angler.Menus().HudView();
    OrvelWidget& friends = *hud.AvatarsTray->FriendButton;
    // Taps the lower edge of the friends button, which the lesson's button covers.
    auto touchLowerEdge = [&] {
        OrvelLabel* text = angler.FindLabel("txt_tutorialKeepFishingContinue");
        ASSERT_TRUE(text);
        Vec2 place{friends.GetScreenPosition().X, text->GetScreenPosition().Y};
        while (!friends.ScreenPositionIsInZone(place)) --place.Y;
        player.Tap(place);
        player.Wait(1);
    };
    GiveCoinsAndRestartLesson(TutorialID::KeepFishing);
    Tutorial().OnTutorialReady(TutorialID::KeepFishing);
    player.Wait(1);
    hud.HudMenu->Show();
    player.Wait(1);
    touchLowerEdge();
    EXPECT_TRUE(Tutorial().IsTutorialActive(TutorialID::KeepFishing))
        << "A tap on the menu has completed the lesson that the menu hides";
    hud.HudMenu->Hide();
    player.Wait(1);
    touchLowerEdge();
    EXPECT_FALSE(Tutorial().IsTutorialActive(TutorialID::KeepFishing));
    EXPECT_EQ(angler.Menus().Canvas().Peek(), &hud);
    EXPECT_TRUE(Tutorial().IsCompleted(TutorialID::KeepFishing));
}

TEST_F(TutorialTest, TheFirstTapOnTheHighlightedFriendCodeButtonOpensItsPopup) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    GiveCoinsAndRestartLesson(TutorialID::Friends);
    angler.Tap(*angler.Menus().HudView().AvatarsTray->FriendButton);
    player.Wait(1);
    auto* friends = dynamic_cast<FriendsMenuView*>(angler.Menus().Canvas().Peek());
    ASSERT_TRUE(friends && IsPointedAt(*friends->EnterFriendCodeButton));
    player.Wait(0.5);
    angler.Tap(*friends->EnterFriendCodeButton);
    player.Wait(1);
    EXPECT_TRUE(angler.FindLabel("txt_friendsAddDescription"));
    EXPECT_TRUE(Tutorial().IsCompleted(TutorialID::Friends));
}

TEST_F(TutorialTest, TheFishThatALessonPointsAtCanBeTapped) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    player.End();
    server::Store kept(server.Folder() + "/server.db");
    kept.Change("UPDATE users SET last_stage = 'gameStageAdventure1'");
    // The turtle completes a collection, so the fish book opens there. But the lesson points at the goldfish, which is
    // cheaper to level up, and far above the turtle.
    for (auto [fish, count] : {std::pair{"fishGoldfish", 10}, {"fishSeaTurtle", 1}})
        kept.Change("INSERT INTO fish_book (uid, species, scale, count, level) SELECT uid, ?, 1500000, ?, 0 FROM users",
                    {CRC::CRC16(fish), count});
    player.Begin();
    ASSERT_TRUE(angler.Begin() && angler.TakeRewards());
    GiveCoinsAndRestartLesson(TutorialID::LevelUpFish);

    OrvelCanvas& canvas = angler.Menus().Canvas();
    angler.Tap(*angler.Menus().HudView().FishbookButton);
    player.Wait(0.5);
    auto* book = dynamic_cast<FishBookMenuView*>(canvas.Peek());
    ASSERT_TRUE(book && book->GetUpgradableFishWidget());
    OrvelWidget& fish = *book->GetUpgradableFishWidget();
    ASSERT_TRUE(IsPointedAt(fish));
    player.Wait(0.5);
    for (bool canPay : {true, false}) {
        if (!canPay) SetCoins(0);
        angler.Tap(fish);
        player.Wait(0.5);
        auto* near = dynamic_cast<FishBookUpgradeMenuView*>(canvas.Peek());
        ASSERT_TRUE(near);
        EXPECT_EQ(IsPointedAt(*near->UpgradeButton), canPay);  // without coins, the button would lead to the shop
        EXPECT_FALSE(angler.FindLabel("...", near->Object())); // the player's rank has been loaded
        PlayerFishBook& entries = player.Game()->Player().FishBook();
        entries.Sync({entries.GetByHashedId(near->Fish().HashedId())}); // an update without changes ends no lesson
        player.Wait(0.5);
        EXPECT_EQ(IsHighlighted(*near->UpgradeButton), canPay);
        canvas.Close(*near);
        player.Wait(0.5);
    }
    SetCoins(1000000);
    player.Game()->Player().FishBook().Sync({{.HashedId = CRC::CRC16("fishGoldfish"), .Scale = 1.2f, .Count = 1}});
    book->FishClickedEvent.Raise(*player.Game()->Databases().FishDB().GetConfigByHashedId(CRC::CRC16("fishGoldfish")));
    player.Wait(0.5);
    auto* near = dynamic_cast<FishBookUpgradeMenuView*>(canvas.Peek());
    ASSERT_TRUE(near);
    EXPECT_FALSE(IsPointedAt(*near->UpgradeButton))
        << "The lesson points at the button although the player has too few fish to level up";
}

}
}
