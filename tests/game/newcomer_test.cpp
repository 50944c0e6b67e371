// Plays like a new player, who only does what the tutorial shows and accepts what is offered. Checks that everything a
// lesson points at can be tapped, and that the player never waits long for something new, such as a level, a fish or a
// chest.
//
// TIDEWAKE_LONG=1 continues for ten minutes after the tutorial.

#include "accounts_services/account/user_account_menu.h"
#include "app/session/game_context.h"
#include "common/enum_util.h"
#include "economy/levels/player_level_manager.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fish_book/player_fish_book.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "tests/game/angler.h"
#include "tutorial/player_tutorial_manager.h"
#include "tutorial/tutorial_menu_context.h"
#include "ui/orvel_icon.h"

#include <set>

namespace tidewake {
namespace {

struct NewcomerTest : testing::Test {
    UnseenWindow Painted;
    LogCapture Log;
    InProcessServer Server{3, OwnAddress(), true};
    ScriptedPlayer Player;
    Angler Fisher{Player};
    Weak<GameContext> Session;
    double CastAt = 0;
    bool IsLineStrained = false;
    std::set<std::string> Known; // everything that has been new so far
    double LatestNews = 0;

    double Start = Player.TestScene().Time().Real;
    double Now() { return Player.TestScene().Time().Real - Start; }

    void NoteNews() {
        GameContext& game = *Player.Game();
        PlayerContext& mine = game.Player();
        auto note = [&](const std::string& what) {
            if (!Known.insert(what).second) return;
            LatestNews = Now();
            std::printf("%3d:%02d %s\n", int(Now()) / 60, int(Now()) % 60, what.c_str());
            std::fflush(stdout);
        };
        note(game.GameParameters().GameStageConfig.Id);
        note("level " + std::to_string(mine.LevelManager().GetLevel()));
        for (const FishConfig& fish : game.Databases().FishDB().GetConfigs())
            if (mine.FishBook().GetByHashedId(fish.HashedId()).Scale > 0) note(fish.Id);
        for (auto& [id, kit] : game.KitManager().GetInventory()) note("gear " + std::to_string(id));
        for (auto& [index, slot] : mine.ChestSlotsManager().GetSlots())
            if (!slot.Is(SlotStatus::Empty))
                note("chest " + std::to_string(index) + " " + std::string(EnumUtil::Name(slot.Status)) + " " +
                     std::to_string(Fisher.Chests));
        for (const Mission* mission : game.MissionManager().GetMissions())
            if (int tier = mission->RedeemedLevel + mission->IsRedeemable())
                note("mission " + mission->Config.ID + " " + std::to_string(tier));
        for (TutorialID id : EnumUtil::Values<TutorialID>())
            if (mine.TutorialManager().IsCompleted(id)) note("lesson " + std::string(EnumUtil::Name(id)));
    }

    OrvelView* LessonView() { return Fisher.Menus().Tutorial().Canvas().Peek(); }
    TutorialID Lesson() {
        for (TutorialID id : EnumUtil::Values<TutorialID>())
            if (Fisher.Menus().Tutorial().IsTutorialActive(id) && LessonView()) return id;
        return TutorialID::None;
    }
    Vec2 HandPosition() { return LessonView()->Object().GetBelow<OrvelIcon>()->GetScreenPosition(); }
    void Hold() {
        TutorialID lesson = Lesson();
        Vec2 place = HandPosition();
        // The player can also let go once the hand that the lesson shows has moved to another place.
        auto isOver = [&] { return Lesson() != lesson || (HandPosition() - place).Length() > 100; };
        EXPECT_TRUE(Player.WaitFor([&] { return DeviceInput::MoveTouch(1, place), isOver(); }, 20));
        DeviceInput::EndTouch(1);
        Player.Wait(0.1);
    }
    void LookAround() { // opens and closes another screen, which must hide the lesson for that time
        TutorialID lesson = Lesson();
        Fisher.Menus().Canvas().Push(UserAccountMenuView::Create(Fisher.Menus()));
        HookEntity& hook = *Fisher.Boat().Hook();
        hook.Send(EMWaterSplash(hook, {}, {}));
        Player.Wait(0.5);
        EXPECT_EQ(Lesson(), TutorialID::None);
        Fisher.Dismiss();
        ASSERT_EQ(Lesson(), lesson);
    }
    // Taps the lesson's button, or else the widget that the lesson highlights.
    void Tap() {
        Player.Wait(0.6); // until the lesson is laid out and has been read
        Weak<OrvelView> view = LessonView();
        if (!view) return;
        std::string name(EnumUtil::Name(Lesson()));
        OrvelWidget* target = view->Object().GetBelow<OrvelButton>();
        if (!target)
            Fisher.Menus().Canvas().Peek()->Object().ForEachBelow<OrvelWidget>([&](OrvelWidget& widget) {
                if (!target && widget.Object().Layer() == int(OrvelSettings::UILayer::Tutorial)) target = &widget;
            });
        ASSERT_TRUE(target) << "The lesson " << name << " highlights no widget";
        Fisher.Tap(*target);
        EXPECT_TRUE(Player.WaitFor([&] { return !view || LessonView() != view.Live(); }, 3))
            << "A tap on the widget that the lesson " << name << " highlights has no effect: " << target->TypeName()
            << " on " << Fisher.Menus().Canvas().Peek()->TypeName();
    }
    void FollowLesson() {
        switch (Lesson()) {
        case TutorialID::CastLine:
        case TutorialID::CastLineReminder:
        case TutorialID::Dash: Player.Swipe({200, 340}, {400, 500}); return Player.Wait(0.5);
        case TutorialID::MoveBoat:
            Player.Swipe({200, 340}, {400, 500});
            EXPECT_EQ(Fisher.Casts, 0); // casting is not allowed yet
            return Hold();
        case TutorialID::ReelIn: ASSERT_NO_FATAL_FAILURE(LookAround()); return Hold();
        case TutorialID::ReelInReminder: return Hold();
        case TutorialID::XP: return void(Fisher.AcceptOrCloseView()); // this lesson only has a text
        default: Tap();
        }
    }

    bool ShowsMission() { // true if the HUD shows the mission of the tutorial
        bool isShown = false;
        if (OrvelPivot* place = Fisher.Menus().HudView().MissionPivot)
            place->Object().ForEachBelow<Renderer>([&](Renderer& drawn) { isShown |= drawn.Alpha() > 0; });
        return isShown;
    }
    bool BeginsSession() {
        static constexpr int FIRST_WITH_VIP_BOX = 3; // level
        if (!Fisher.Begin()) return false;
        Session = Player.Game();
        Fisher.Menus().Events.LevelUpEvent.Join(Fisher, [this] {
            bool hasBox = Session->Player().LevelManager().GetLevel() >= FIRST_WITH_VIP_BOX;
            EXPECT_TRUE(!hasBox || Session->IsVIP()) << "The player can't open the VIP box of the new level";
        });
        Session->EntityManager().Events().EntityMessageEvent.Join(Fisher, [this](const EntityMessage& message) {
            auto* caught = message.As<EMFishCollected>();
            if (caught && caught->Boat->IsMaster() && Session->Player().LevelManager().GetLevel() < FIRST_WITH_VIP_BOX)
                EXPECT_FALSE(Session->IsVIP()) << "The pass is shown before the catch that brings it";
            if (caught && caught->Boat->IsMaster())
                EXPECT_TRUE(Fisher.Menus().Tutorial().IsCompleted(TutorialID::FishFight))
                    << "The player has caught a fish before the lesson about the fight";
            auto* cast = message.As<EMHookCasted>();
            if (cast && cast->Boat->IsMaster()) CastAt = Now();
            auto* strain = message.As<EMLineStrain>();
            if (strain && strain->Boat->IsMaster()) IsLineStrained = strain->IsLineStrain;
            auto* hooked = message.As<EMFishHooked>();
            if (hooked && hooked->Hook->IsMaster()) EXPECT_TRUE(hooked->Fish->IsVisible());
            auto* home = message.As<EMHookCollected>(); // at this moment, the photo of the catch is taken
            auto* fish =
                home && home->Boat->IsMaster() ? dynamic_cast<FishEntity*>(home->Hook->HookedEntity()) : nullptr;
            if (fish) EXPECT_TRUE(fish->IsVisible() && !ShowsMission());
        });
        return true;
    }
    void Fish() {
        HookEntity* hook = Fisher.Boat().Hook();
        bool isOut = hook && hook->IsCasted();
        if (!isOut && hook && Fisher.Boat().SM().IsIn(BoatStates::Idle)) {
            Player.Wait(1); // a popup or a lesson may still open
            auto isFree = [&] { return Fisher.IsAtSea() && Lesson() == TutorialID::None; };
            bool isTaught = Fisher.Menus().Tutorial().IsCompleted(TutorialID::ChestUnlock);
            if (isFree() && isTaught) // after the lesson about chests, the player opens chests without being told
                EXPECT_TRUE(Fisher.OpenChest(SlotStatus::Unlocked) && Fisher.OpenChest(SlotStatus::Locked));
            if (isFree() && !Session->GameParameters().GameModeConfig.IsTutorial) EXPECT_TRUE(Fisher.ClaimMissions());
            if (!isFree()) return;
            IsLineStrained = false;
            Player.Swipe({200, 340}, {400, 500});
        }
        constexpr double PATIENCE = 30; // seconds without a bite until the player reels in
        if (isOut && !IsLineStrained && (!hook->IsAvailable() || Now() > CastAt + PATIENCE))
            DeviceInput::MoveTouch(1, {270, 250});
        else
            DeviceInput::EndTouch(1);
    }
    void Play() {
        bool isTaught = Lesson() != TutorialID::None;
        if (isTaught || !Fisher.IsAtSea()) DeviceInput::EndTouch(1);
        if (isTaught) return FollowLesson();
        for (const char* offer : {"txt_newLocationButton", "txt_chestSlotStartUnlock"})
            if (OrvelLabel* found = Fisher.FindLabel(offer, Fisher.Menus().Canvas().Peek()->Object()))
                return Fisher.Tap(*found);
        if (Fisher.IsAtSea()) {
            if (ShowsMission()) Known.insert("mission at the sea floor");
            if (OrvelLabel* claim = Fisher.FindLabel("txt_missionMenuRewardClaim")) Fisher.Tap(*claim);
            return Fish();
        }
        if (!Fisher.AcceptOrCloseView() && Player.Game()->RewardManager().IsIdle())
            Fisher.Dismiss(); // a screen that a lesson has opened
    }
};

TEST_F(NewcomerTest, ANewPlayerCanCompleteEachLessonAndMakesProgressEveryTwoMinutes) {
    constexpr double PATIENCE = 120; // seconds without anything new
    ASSERT_TRUE(Player.SignInAsGuest());
    double adventure = 0, minutes = std::getenv("TIDEWAKE_LONG") ? 10 : 1.5;
    while (!HasFailure() && (!adventure || Now() < adventure + minutes * 60)) {
        if (Player.Game() != Session.Live()) ASSERT_TRUE(BeginsSession()) << Log.Text();
        if (!Player.Game()) {
            Player.Frame();
            continue;
        }
        if (!adventure && !Session->GameParameters().GameModeConfig.IsTutorial) adventure = Now();
        NoteNews();
        ASSERT_LT(Now(), LatestNews + PATIENCE)
            << "Nothing new for two minutes. Open view: " << Fisher.Menus().Canvas().Peek()->TypeName() << "\n"
            << Log.Text();
        Play();
        Player.Wait(0.2); // players don't act faster than this
    }
    EXPECT_TRUE(Known.contains("mission at the sea floor"));
    // Analytics must count each lesson as a screen of its own.
    server::Store store(Server.Folder() + "/server.db");
    EXPECT_FALSE(
        store.Select("SELECT 1 FROM analytics WHERE event LIKE '%\"Game.Tutorial.TutorialCastLineView\"%'").empty());
    std::printf("%d casts, %d bites, %d catches, %d broken lines\n", Fisher.Casts, Fisher.Bites, Fisher.Catches,
                Fisher.Breaks);
}

}
}
