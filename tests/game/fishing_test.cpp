// The game as it is played: a finger on the screen, the real server, and a simulated player in the same room.

#include "accounts_services/prompts/rating_prompt.h"
#include "app/boot/frame_rate_setup.h"
#include "app/session/game_camera_controller.h"
#include "common/enum_util.h"
#include "economy/activities/activity_manager.h"
#include "economy/activities/activity_widgets.h"
#include "economy/chests/chest_slots_controller.h"
#include "economy/leaderboards/fisher_score_widgets.h"
#include "economy/leaderboards/leaderboard.h"
#include "economy/leaderboards/leaderboard_manager.h"
#include "economy/levels/player_level_manager.h"
#include "engine/device/files.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/text/text_mesh.h"
#include "fishing/boat/lantern.h"
#include "fishing/effects/particle_player.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fish/fish_entity_tracker.h"
#include "fishing/fisher/fisher_controller.h"
#include "fishing/gear/kit_manager.h"
#include "fishing/world/environment_manager.h"
#include "fishing/world/world.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/chat/widget_comm_channel.h"
#include "hud/fish_hud.h"
#include "hud/in_game_indicator.h"
#include "hud/widget_hud_avatar_tray.h"
#include "hud/widgets/toast_notifications.h"
#include "hud/widgets/widget_tension_meter.h"
#include "protocol/activity_messages.h"
#include "protocol/chest_messages.h"
#include "rewards_inventory/catch/fish_caught_menu_controller.h"
#include "rewards_inventory/catch/picture_camera.h"
#include "rewards_inventory/level_up/level_up_menu_view.h"
#include "server/store.h"
#include "tests/game/angler.h"
#include "ui/orvel_scroller.h"

#include <filesystem>
#include <set>

namespace tidewake {
namespace {

struct FishingTest : testing::Test {
    LogCapture Log;
    InProcessServer Server{1};
    ScriptedPlayer player;
    Angler angler{player};
};

// Returns the nearest and the farthest depth at which an object draws something.
std::pair<float, float> Depths(const SceneObject& object) {
    std::pair depths{1e9f, -1e9f};
    object.ForEachBelow<Renderer>([&](Renderer& drawn) {
        float z = drawn.Object().WorldPosition().Z;
        depths = {std::min(depths.first, z), std::max(depths.second, z)};
    });
    return depths;
}

TEST_F(FishingTest, APlayerCanCatchAFish) {
    UnseenWindow window;
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    server::Store store(Server.Folder() + "/server.db");
    store.Change("INSERT INTO users (uid, name, first_login, last_login) VALUES ('zoe', 'Zoe', '', '')");
    store.Change("INSERT INTO scores (board, uid, score) VALUES (?, 'zoe', 9)",
                 {LeaderboardHelper::GetFisherScoreLeaderboardID(*player.Game())});
    auto reports = [&](const std::string& what) { // number of analytics events with this text
        return store.Select("SELECT COUNT(*) FROM analytics WHERE event LIKE ?", {"%" + what + "%"})[0].Number(0);
    };
    EXPECT_TRUE(player.WaitFor([&] { return reports(R"("screen_class":"Game.Hud.GameHudView")"); }, 5));

    // Holding a finger to the right of the boat steers it there.
    float x = angler.Boat().Position().X;
    DeviceInput::MoveTouch(1, {500, 600});
    player.Wait(1);
    for (float at = 600; at > 400; at -= 2) DeviceInput::MoveTouch(1, {500, at}), player.Frame();
    DeviceInput::EndTouch(1);
    EXPECT_GT(angler.Boat().Position().X, x + 1);
    EXPECT_EQ(angler.Casts, 0); // a slow drag is not a cast

    bool isCatchFirst = false; // the catch screen must open before popups that wait until the line is reeled in
    Tracked landing;
    player.Game()->EntityManager().Events().EntityMessageEvent.Join(landing, [&](const EntityMessage& message) {
        if (message.As<EMHookCollected>())
            angler.Menus().ShowAnswer([&] { isCatchFirst = angler.Menus().IsSeaCovered(); });
    });
    ASSERT_TRUE(angler.Land());
    auto isOffered = [&] { return player.FindButton("txt_fishCaughtButtonShare"); };
    ASSERT_TRUE(player.WaitFor(isOffered, 20));
    player.Wait(0.6);
    EXPECT_TRUE(isCatchFirst);
    OrvelButton& share = *isOffered();
    Vec3 lowerEdge = share.Object().WorldPosition() - Vec3{0, 0.45f * share.ZoneHeight(), 0}; // below the photo
    player.Tap(angler.Menus().Canvas().Camera().Camera().WorldToScreen(lowerEdge));
    EXPECT_TRUE(DecodeImage(Files::Read(DeviceInput::Clipboard()).value_or(""))) << DeviceInput::Clipboard();
    OrvelLabel* told = angler.FindLabel("txt_photoSavedMessage");
    ASSERT_TRUE(told);
    std::string place = " › " + std::filesystem::path(Files::DataFolder()).filename().string(),
                text = told->GetTextRenderer()->GetTextMesh().Text();
    EXPECT_NE(text.find(place), std::string::npos) << text;
    uint16_t powerUp = player.Game()->Databases().PowerUpDB().GetConfigs().front().HashedId();
    for (int i = 0; i < 3; ++i) player.Game()->GameplayManager().Events().PowerUpActivatedEvent.Raise(powerUp, "");
    angler.Dismiss();
    EXPECT_TRUE(angler.TakeRewards());
    NetworkMessageFishHooked late; // a bite that was sent before the server knew that the hook is back
    late.HookEntityID = angler.Boat().Hook()->Id();
    late.HookedEntityID = player.Game()->EntityManager().GetEntitiesByType<FishEntity>().front()->Id();
    player.Game()->GameplayManager().OnFishHooked(late);
    EXPECT_FALSE(angler.Boat().HoldsFish());
    angler.Tap(*angler.Menus().HudView().PauseButton);
    // This banner is shown after those of the three power-ups.
    auto isPraised = [&] { return angler.FindLabel("Fisher Score improved!"); };
    EXPECT_FALSE(player.WaitFor(isPraised, 10)) << "The notice opens behind the menu";
    angler.Dismiss();
    EXPECT_EQ(angler.Catches, 1);
    uint32_t onPhotos = angler.Menus().PictureCamera().Object().Get<Camera>()->LayerMask;
    player.Game()->Object().ForEachBelow<ParticlePlayer>([&](ParticlePlayer& effects) {
        EXPECT_FALSE(onPhotos >> effects.Object().Layer() & 1)
            << "Photos show the effects of " << effects.Object().Parent()->Name();
    });
    EXPECT_TRUE(player.WaitFor(isPraised, 5));
    auto& score = *player.Own().GetBelow<WidgetPlayerFisherScore>()->Object().GetBelow<OrvelLabel>();
    angler.Tap(score);
    EXPECT_TRUE(player.WaitFor([&] { return angler.FindLabel("Zoe"); }, 35))
        << "The leaderboard does not show the name of a player whom this one has never met";
    LeaderboardHandle friends{LeaderboardHelper::GetFisherScoreLeaderboardID(*player.Game()),
                              LeaderboardScope::Friends};
    EXPECT_TRUE(player.Game()->LeaderboardManager().GetCachedLeaderboard(friends)->Me());
    angler.Dismiss();
    EXPECT_NE(score.GetText(), "0");
    EXPECT_TRUE(player.WaitFor([&] { return reports("fishing_activityV2") == angler.Casts; }, 5));
    EXPECT_EQ(reports(R"("outcome":"catch")"), 1);

    Weak<FishEntity> fish;
    int broken = 0;
    do { // again if the fish gets away
        ASSERT_TRUE(angler.WaitForBite());
        broken = angler.Breaks;
        fish = dynamic_cast<FishEntity*>(angler.Boat().Hook()->HookedEntity());
        player.Wait(2); // long enough for the fish to drag the hook away from the boat
    } while (!fish.Live() || !fish->BitHook());
    SceneObject& meter = player.Own().GetBelow<FishHudController>()->GetHudView(*fish)->Object();
    GameHudView& hud = angler.Menus().HudView();
    for (OrvelWidget* strip : std::initializer_list<OrvelWidget*>{player.Own().GetBelow<WidgetCommChannel>(),
                                                                  hud.AvatarsTray, hud.FeedbackButton})
        EXPECT_LT(Depths(meter).second, Depths(strip->Object()).first)
            << "The fish's meter is behind " << strip->TypeName();
    for (OrvelWidget* cover : std::initializer_list<OrvelWidget*>{hud.HudMenu, hud.ChatWindow})
        EXPECT_GT(Depths(meter).first, Depths(cover->Object()).second)
            << "The fish's meter is in front of " << cover->TypeName();
    ASSERT_TRUE(fish.Live());
    SceneObject& hitPoints = meter.GetBelow<WidgetFishStatus>()->Object();
    EXPECT_EQ(fish->HP(), 0);
    EXPECT_EQ(hitPoints.GetBelow<Renderer>()->Alpha() * hitPoints.Scale().X, 1) << "The empty bar is not fully visible";
    const OrvelCamera& screen = angler.Menus().Canvas().Camera();
    for (float aside : {-30.f, 30.f}) { // the fish is off the screen
        player.Game()->GameCamera().SetPosition(fish->Position().X + aside, 0);
        player.Frame();
        Bounds drawn = BoundsBelow(meter);
        EXPECT_GT(drawn.Min.X, -screen.HalfScreenWidth);
        EXPECT_LT(drawn.Max.X, screen.HalfScreenWidth);
    }
    player.TurnScreen(); // landscape, with little sky below the panel at the top
    Vec3 at = fish->Position();
    fish->Object().SetPosition({at.X, 12, at.Z});
    player.Frame();
    auto halfHeight = [](OrvelWidget& widget) { return widget.ZoneHeight() / 2; };
    EXPECT_LT(meter.WorldPosition().Y + halfHeight(*meter.Get<FishHudView>()),
              hud.ActivityPivot->Object().WorldPosition().Y - halfHeight(*hud.ActivityPivot));
    std::swap(Screen::Width, Screen::Height);
    fish->Object().SetPosition(at);
    player.Frame();
    DeviceInput::MoveTouch(1, {500, 600});
    player.Frame();
    fish->HandleHookEscape();
    EXPECT_EQ(angler.Breaks, broken + 1);
    x = angler.Boat().Position().X;
    float longestLeap = 0;
    for (int i = 0; i < 60 && fish.Live(); ++i) { // the fish now swims on from where it got away
        Vec2 before = fish->Position().XY();
        player.Frame();
        if (fish.Live()) longestLeap = std::max(longestLeap, (fish->Position().XY() - before).Length());
    }
    EXPECT_LT(longestLeap, 1);                        // the fish doesn't jump back to where it bit
    EXPECT_NEAR(angler.Boat().Position().X, x, 0.1f); // a finger that was reeling does not steer
    DeviceInput::EndTouch(1);
    for (OrvelWidget* button : std::initializer_list<OrvelWidget*>{hud.BaitWidget, hud.AvatarsTray->FriendButton}) {
        angler.Tap(*button);
        player.Wait(0.5);
        EXPECT_FALSE(angler.IsAtSea()) << "After a fight, a tap opens nothing: " << button->TypeName();
        angler.Dismiss();
    }
    bool isReeling;
    do { // again if the fish gets away
        ASSERT_TRUE(angler.WaitForBite());
        auto& toast = ToastNotificationWidget::Create("", "", "Icons/iconMissionPrefab");
        angler.Menus().Toasts().MaybeShowToast(toast);
        player.Wait(0.6);
        DeviceInput::MoveTouch(1, toast.Button->GetScreenPosition());
        player.Wait(0.1);
        isReeling = angler.Boat().IsReeling();
        DeviceInput::EndTouch(1);
    } while (!angler.Boat().IsLineOut());
    EXPECT_TRUE(isReeling); // even if the finger is on a toast

    // The simulated player fishes, too.
    EXPECT_TRUE(player.WaitFor([&] { return angler.OthersCasts && angler.OthersBites; }, 120));
    for (BoatEntity* boat : player.Game()->EntityManager().GetEntitiesByType<BoatEntity>()) {
        ASSERT_TRUE(boat->Hook() && boat->Fisher())
            << (boat->IsMaster() ? "The player" : "The simulated player") << " has no hook or no fisher";
        const Kit* hat = player.Game()->KitManager().GetLoadout(boat->OwnerId())->GetKit(GoodsType::Hat);
        EXPECT_EQ(boat->Fisher()->Object().FindBelow("hat")->Get<SpriteRenderer>()->Sprite(),
                  Resources::FindPicture(hat->GearConfig().GetPrefabPath()));
    }
}

TEST_F(FishingTest, AFishCanBeLandedAtTheEdgeOfTheSea) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    BoatEntity& boat = angler.Boat();
    float end = player.Game()->GameParameters().Width / 2;
    boat.Object().SetPosition({end, boat.Position().Y, boat.Position().Z});
    ASSERT_TRUE(angler.WaitForBite());
    HookEntity& hook = *boat.Hook();
    auto& fish = dynamic_cast<FishEntity&>(*hook.HookedEntity());
    fish.DetachFromHook(&hook, false);
    hook.Object().SetPosition({end - 0.5f, -2, hook.Position().Z});
    fish.Object().SetRotation(0); // its head towards the boat, its body beyond the edge of the sea
    fish.AttachToHook(hook, 0);
    EXPECT_TRUE(angler.WaitAtSea([&] { return !boat.IsLineOut(); }, true, 30));
}

TEST_F(FishingTest, TheRodBendsWhileAFishPullsAndIsStraightAgainForTheNextCast) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.WaitForBite());
    FisherController& fisher = *angler.Boat().Fisher();
    auto drop = [&] { return fisher.RodTip()->WorldPosition().Y - fisher.BentTip()->WorldPosition().Y; };
    EXPECT_TRUE(player.WaitFor([&] { return drop() > 0.8f; }, 10));
    EXPECT_TRUE(angler.WaitAtSea([&] { return !angler.Boat().IsLineOut(); }, true));
    EXPECT_TRUE(player.WaitFor([&] { return drop() == 0; }, 2));
}

TEST_F(FishingTest, ABoatIsDrawnLeaningWhileAStrongFishPullsButStaysUprightForThePhysics) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.WaitForBite());
    auto& fish = dynamic_cast<FishEntity&>(*angler.Boat().Hook()->HookedEntity());
    fish.ForceToScaleFactor(2);
    fish.SetHP(0); // otherwise, a fish that takes several bites to catch breaks the line at once
    SceneObject* hull = angler.Boat().Object().Find("Pivot");
    float drawn = 0;
    // Called after the frame has been drawn, as photos are taken. The boat must still lean then, like its line.
    player.TestScene().DrawEvent.Join(angler, [&] { drawn = hull->Rotation(); });
    auto lean = [&] { return std::abs(drawn - hull->Rotation()); };
    EXPECT_TRUE(player.WaitFor([&] { return lean() > 2; }, 10));
    EXPECT_TRUE(angler.WaitAtSea([&] { return !angler.Boat().IsLineOut(); }, true));
    EXPECT_TRUE(player.WaitFor([&] { return lean() == 0; }, 5));
}

TEST_F(FishingTest, TheNumbersOfABiteRiseFromTheFishWithoutCoveringEachOther) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.WaitForBite());
    HookEntity& hook = *angler.Boat().Hook();
    auto& fish = dynamic_cast<FishEntity&>(*hook.HookedEntity());
    fish.Object().SetPosition(hook.Position());
    player.Game()->EntityManager().Events().EntityMessageEvent.Raise(EMFishHooked(hook, fish, 99, 0.154f, false, 0));
    std::map<std::string, float> heights;
    player.Own().ForEachBelow<InGameIndicator>([&](InGameIndicator& number) {
        heights[number.Object().Get<TextMesh>()->Text().substr(0, 3)] = number.Object().WorldPosition().Y;
    });
    ASSERT_TRUE(heights.contains("+15") && heights.contains("-99"));
    EXPECT_GT(heights["-99"], heights["+15"] + 1); // one line
    EXPECT_LT(heights["-99"], hook.Position().Y + fish.DrawnHeight() / 2 + 2);
}

TEST_F(FishingTest, ThePhotoOfACatchShowsFishFisherAndBoat) {
    auto window = Window::Open("Tidewake", 9, 16); // the size of the photo doesn't depend on the window's
    Screen::Width = 540, Screen::Height = 960;
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    BoatEntity& boat = angler.Boat();
    do ASSERT_TRUE(angler.WaitForBite() && angler.WaitAtSea([&] { return !boat.IsLineOut(); }, true));
    while (!boat.Hook() || !boat.Hook()->HookedEntity()); // again if the fish got away

    auto& camera = *angler.Menus().PictureCamera().Object().Get<Camera>();
    auto photo = camera.ReadPixels();
    // The fish, the fisher and the boat are all visible: hiding each of them changes a part of the photo, but not all
    // of it.
    for (Component* gone : std::initializer_list<Component*>{boat.Hook()->HookedEntity(), boat.Fisher(), &boat}) {
        gone->Object().SetActive(false);
        camera.RenderNow();
        auto rest = camera.ReadPixels();
        int changed = 0;
        for (size_t i = 0; i < rest.size(); ++i) changed += rest[i] != photo[i];
        float share = float(changed) / float(rest.size());
        EXPECT_TRUE(share > 0.005f && share < 0.5f)
            << "Hiding " << gone->TypeName() << " changes this share of the photo: " << share;
        photo = rest;
    }
}

TEST_F(FishingTest, APhotoLeavesSpaceForItsTextsAboveALargeCrab) {
    auto window = Window::Open("Tidewake", 9, 16);
    Screen::Width = 540, Screen::Height = 960;
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    BoatEntity& boat = angler.Boat();
    NetworkMessageFishSpawn spawn;
    spawn.EntityId = UINT32_MAX;
    spawn.OwnerId = boat.OwnerId();
    spawn.Type = CRC::CRC16("fishBeachCrab"); // its eyes and claws are far above its mouth
    spawn.ScaleFactor = 2;
    player.Game()->EntityManager().FishSpawn(spawn);
    auto& crab = *player.Game()->EntityManager().Find<FishEntity>(spawn.EntityId);
    player.Wait(0.6);                                    // until it has faded in
    crab.Object().SetPosition(boat.GetRodTipPosition()); // a fast reel lifts a catch as high as this
    angler.Menus().FishCaughtMenu().TakeGamePicture(crab);
    player.Frame();

    auto& camera = *angler.Menus().PictureCamera().Object().Get<Camera>();
    auto photo = camera.ReadPixels();
    crab.Object().SetActive(false);
    camera.RenderNow();
    auto rest = camera.ReadPixels();                                              // without the crab
    auto highest = std::mismatch(photo.begin(), photo.end(), rest.begin()).first; // the first pixel of the crab
    float above = float(highest - photo.begin()) / float(photo.size());
    EXPECT_TRUE(above > 0.195f && above < 0.5f) << "This share of the photo is above the crab: " << above;
}

TEST_F(FishingTest, AToastAppearsOnlyAfterTheCoinAnimationOfACatch) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    BoatEntity& boat = angler.Boat();
    do ASSERT_TRUE(angler.WaitForBite() && angler.WaitAtSea([&] { return !boat.IsLineOut(); }, true));
    while (!boat.Hook() || !boat.Hook()->HookedEntity()); // again if the fish got away
    ASSERT_TRUE(player.WaitFor([&] { return angler.FindLabel("txt_fishCaughtButtonSell"); }, 5));
    Weak<ToastNotificationWidget> toast = ToastNotificationWidget::Create("", "", "Icons/iconMissionPrefab");
    angler.Menus().Toasts().MaybeShowToast(*toast);
    EXPECT_TRUE(player.WaitFor([&] {
        if (!angler.IsAtSea()) angler.AcceptOrCloseView();
        return !toast.Live() || toast->IsVisible();
    }));
    EXPECT_TRUE(player.Game()->RewardManager().IsIdle());
}

TEST_F(FishingTest, ContestResultsOpenOnlyAfterThePhotoOfACatchHasLanded) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    BoatEntity& boat = angler.Boat();
    do ASSERT_TRUE(angler.WaitForBite() && angler.WaitAtSea([&] { return !boat.IsLineOut(); }, true));
    while (!boat.Hook() || !boat.Hook()->HookedEntity()); // again if the fish got away
    ASSERT_TRUE(player.WaitFor([&] { return angler.FindLabel("txt_fishCaughtButtonSell"); }, 5));
    bool hasLanded = false;
    angler.Menus().Events.PhotoSentToFishbookEvent.Join(angler, [&] { hasLanded = true; });
    NetworkMessageActivityUpdate contest;
    contest.ActivityHashedID = CRC::CRC16("activityMostFish");
    contest.Finalized = true;
    contest.Leaderboard = {{player.Game()->PlayerUID(), 1}};
    player.Game()->ActivityManager().OnActivityUpdate(contest);
    EXPECT_TRUE(player.WaitFor([&] {
        if (angler.FindLabel("txt_activityFinalResults")) return true;
        if (!angler.IsAtSea()) angler.AcceptOrCloseView();
        return false;
    }));
    EXPECT_TRUE(hasLanded);
}

TEST_F(FishingTest, AWonChestFliesIntoTheOnlyFreeChestSlot) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    GameContext& game = *player.Game();
    // Wait for the server's slots, which would otherwise replace those below.
    ASSERT_TRUE(player.WaitFor([&] { return !game.Player().ChestSlotsManager().GetSlots().empty(); }));
    SlotState chest{0, SlotStatus::Locked, game.Databases().ChestDB().GetConfigs().front().HashedID()};
    auto tell = [&](SlotState last) {
        NetworkMessageChestSlotsStatusReply slots;
        slots.States = {chest, chest, chest, last, chest}; // the fifth is ignored: there are only four slots
        game.Player().ChestSlotsManager().UpdateStatus(slots);
    };
    auto chestsShown = [&] {
        int count = 0;
        player.TestScene().Root().ForEachBelow<ChestSlotEntryWidget>(
            [&](ChestSlotEntryWidget& entry) { count += entry.Slot().Is(SlotStatus::Locked); });
        return count;
    };
    tell({});
    player.TestScene().Root().GetBelow<ChestSlotsController>()->UnlockChestSlots();
    NetworkMessageActivityUpdate won;
    won.ActivityHashedID = game.Databases().ActivityDB().GetConfigs().front().HashedID();
    won.Finalized = true;
    won.Leaderboard = {{game.PlayerUID(), 1}};
    won.Reward = GoodsItem(GoodsType::Chest, chest.ChestHashedID, 1);
    game.ActivityManager().OnActivityUpdate(won);
    tell(chest); // the slot is filled before the player has seen the results
    ASSERT_TRUE(player.Tap("OK"));
    EXPECT_EQ(chestsShown(), 3);
    EXPECT_TRUE(player.WaitFor([&] { return chestsShown() == 4; }, 10));
    player.Wait(1);
    EXPECT_TRUE(angler.IsAtSea()) << "Open view: " << angler.Menus().Canvas().Peek()->TypeName();
}

TEST_F(FishingTest, ContestResultsThatThePlayerHasSeenDoNotOpenAgain) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    GameContext& game = *player.Game();
    auto now = uint32_t(game.Time().UtcNow().SecondsSince(game.Time().UtcNow().Date()));
    NetworkMessageActivityUpdate contest;
    contest.ActivityHashedID = CRC::CRC16("activityMostFish");
    contest.Leaderboard = {{game.PlayerUID(), 1}};
    // Two contests. The second begins before the client knows that the first has ended.
    for (uint32_t start : {now - 20, now - 10}) {
        contest.StartTime = start;
        contest.EndTime = start + 600;
        game.ActivityManager().OnActivityUpdate(contest);
    }
    contest.StartTime = now - 20;
    contest.Finalized = true;
    game.ActivityManager().OnActivityUpdate(contest);
    ActivityPanelView* over = nullptr;
    player.TestScene().Root().ForEachBelow<ActivityPanelView>([&](ActivityPanelView& panel) {
        if (panel.InstanceID() == contest.StartTime) over = &panel;
    });
    over->Trigger(); // tapped just as the contest ends
    player.Wait(0.5);
    EXPECT_TRUE(angler.FindLabel("txt_tournamentTimerEnded", over->Object())); // although EndTime is still to come
    ASSERT_TRUE(player.Tap("OK"));
    player.Wait(2);
    EXPECT_TRUE(angler.IsAtSea()) << "Open view: " << angler.Menus().Canvas().Peek()->TypeName();
}

TEST_F(FishingTest, AContestAnnouncedAtMidnightDoesNotStartAtOnceIfTheClientsClockIsSlow) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    Server.Ahead = 0.1; // the client's clock is slightly behind the server's
    Server.GoToMidnight(-TICKS_PER_SECOND);
    ActivityRef first;
    player.Game()->ActivityManager().Events().ActivityUpdatedEvent.Join(angler, [&](const ActivityRef& activity) {
        if (!activity->Finalized) first = activity;
    });
    ASSERT_TRUE(player.WaitFor([&] { return bool(first); }, 40));
    EXPECT_FALSE(first->Scheduling.IsStarted(player.Game()->Time().UtcNow()));
}

TEST_F(FishingTest, TheWeatherForecastNamesTwoDifferentHours) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    std::set<std::string> hours;
    auto look = [&] {
        angler.Menus().HudView().ActivityPivot->Object().ForEachBelow<OrvelLabel>([&](OrvelLabel& label) {
            if (label.GetText().ends_with("m</size>")) hours.insert(label.GetText()); // "1pm"
        });
        return hours.size() == 2;
    };
    EXPECT_TRUE(player.WaitFor(look, 5)) << testing::PrintToString(hours);
}

// The client must cope with this, although our own server never reopens a contest.
TEST_F(FishingTest, AContestThatTheServerReopensIsShownAgain) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    GameContext& game = *player.Game();
    auto now = uint32_t(game.Time().UtcNow().SecondsSince(game.Time().UtcNow().Date()));
    auto tell = [&](uint32_t start, bool isOver) {
        NetworkMessageActivityUpdate contest;
        contest.ActivityHashedID = CRC::CRC16("activityMostFish");
        contest.StartTime = start;
        contest.EndTime = start + 600;
        contest.Finalized = isOver;
        game.ActivityManager().OnActivityUpdate(contest);
    };
    tell(now - 20, false);
    player.Wait(1);
    tell(now - 20, true);
    tell(now + 60, false);
    tell(now - 20, false); // reopens the first contest while its panel is sliding out
    player.Wait(2);
    int shown = 0;
    player.TestScene().Root().ForEachBelow<ActivityPanelView>(
        [&](ActivityPanelView& panel) { shown += panel.InstanceID() == now - 20 && panel.IsVisible(); });
    EXPECT_EQ(shown, 1);
}

TEST_F(FishingTest, TargetFishAreMarkedOnlyWhileTheirContestRuns) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    GameContext& game = *player.Game();
    std::vector<FishEntity*> fish;
    ASSERT_TRUE(player.WaitFor([&] {
        fish = game.EntityManager().GetEntitiesByType<FishEntity>();
        return !fish.empty();
    }));
    auto now = uint32_t(game.Time().UtcNow().SecondsSince(game.Time().UtcNow().Date()));
    NetworkMessageActivityUpdate contest;
    contest.ActivityHashedID = CRC::CRC16("activityBiggestFish");
    contest.TargetFishHashedID = fish[0]->Config().HashedId();
    contest.StartTime = now - 10;
    for (bool isRunning : {true, false}) {
        contest.EndTime = isRunning ? now + 600 : now;
        game.ActivityManager().OnActivityUpdate(contest);
        player.Wait(1);
        EXPECT_EQ(bool(player.TestScene().Root().GetBelow<FishEntityTracker>()), isRunning);
    }
}

TEST_F(FishingTest, TheWarningThatAContestIsAlmostOverDisappearsWhenItEnds) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    GameContext& game = *player.Game();
    auto now = [&] { return uint32_t(game.Time().UtcNow().SecondsSince(game.Time().UtcNow().Date())); };
    NetworkMessageActivityUpdate goal;
    goal.ActivityHashedID = CRC::CRC16("activityMostFish");
    goal.StartTime = now() - 60;
    goal.EndTime = now() + 25;
    game.ActivityManager().OnActivityUpdate(goal);
    auto isHurried = [&] { return bool(angler.FindLabel("txt_activityAnnouncementAlmostEnded")); };
    ASSERT_TRUE(player.WaitFor(isHurried, 10));
    goal.EndTime = now();
    game.ActivityManager().OnActivityUpdate(goal);
    player.Wait(1);
    EXPECT_FALSE(isHurried());
}

TEST_F(FishingTest, TheWinnerIsVisibleWhenTheContestResultsOpen) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    NetworkMessageActivityUpdate contest;
    contest.ActivityHashedID = CRC::CRC16("activityMostFish");
    contest.Finalized = true;
    contest.Leaderboard = {{"ann", 9}, {"ben", 8}, {"cat", 7}, {player.Game()->PlayerUID(), 6}};
    contest.Reward = GoodsInventory(LootItem{LootID::Coin, 1}); // leaves less space for the ranking
    player.Game()->ActivityManager().OnActivityUpdate(contest);
    ASSERT_TRUE(player.WaitFor([&] { return angler.FindLabel("txt_activityFinalResults"); }, 10));
    player.Wait(1);
    EXPECT_EQ(angler.Menus().Canvas().Peek()->Object().GetBelow<OrvelScroller>()->ScrollRatio(), 0);
}

TEST_F(FishingTest, PlayersAreAskedForARatingOnlyIfNoOtherPopupFollowsTheCatch) {
    Preferences::DeleteKey("RateKit");
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    GameContext& game = *player.Game();
    game.Player().LevelManager().Events().XPChangedEvent.Raise(RatingPrompt::MIN_EVENT_COUNT, 0);
    auto now = uint32_t(game.Time().UtcNow().SecondsSince(game.Time().UtcNow().Date()));
    NetworkMessageActivityUpdate contest;
    contest.ActivityHashedID = CRC::CRC16("activityMostFish");
    contest.StartTime = now - 20;
    contest.EndTime = now - 1;
    contest.Leaderboard = {{game.PlayerUID(), 1}};
    auto isAsked = [&] { // sells a fish; returns true if the player is asked for a rating
        angler.Menus().Events.FishSoldEvent.Raise();
        angler.Menus().Events.PhotoSentToFishbookEvent.Raise();
        return player.WaitFor([&] { return angler.FindLabel("txt_rateGameTitle"); }, 2);
    };
    game.ActivityManager().OnActivityUpdate(contest);
    EXPECT_FALSE(isAsked()) << "before the results of a contest that has ended";
    contest.Finalized = true;
    game.ActivityManager().OnActivityUpdate(contest);
    EXPECT_FALSE(isAsked()) << "together with the results";
    ASSERT_TRUE(player.Tap("OK"));
    player.Wait(2);
    EXPECT_TRUE(angler.IsAtSea()) << "right after the results";
    EXPECT_TRUE(isAsked());
}

TEST_F(FishingTest, LevelRewardsCanBeClaimedEvenIfTheVIPPassHasJustExpired) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    bool isVIP = true, isCollected = false;
    GoodsItem coin = LootItem{LootID::Coin, 1};
    LevelUpMenuView::Show(angler.Menus(), 5, coin, coin, [&] { return isVIP; }, [&] { isCollected = true; });
    ASSERT_TRUE(player.WaitFor([&] { return angler.FindLabel("txt_levelUpMenuInstruction"); }));
    player.Wait(0.5);
    std::vector<OrvelButton*> boxes; // the free box, then the box for the VIP pass
    angler.Menus().Canvas().Peek()->Object().ForEachBelow<OrvelButton>(
        [&](OrvelButton& button) { boxes.push_back(&button); });
    angler.Tap(*boxes[0]);
    EXPECT_FALSE(player.FindButton("OK"));
    isVIP = false;
    angler.Tap(*boxes[1]);
    EXPECT_TRUE(player.Tap("OK"));
    EXPECT_TRUE(player.WaitFor([&] { return isCollected; }, 10));
}

TEST_F(FishingTest, LevellingUpOffersToGoToTheNewStageUnlessThePlayerIsAlreadyThere) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    for (int level : {1, 7}) { // level 1 opens the stage where the player already is
        GoodsItem coin = LootItem{LootID::Coin, 1};
        LevelUpMenuView::Show(angler.Menus(), level, coin, {}, [] { return false; }, [] {});
        ASSERT_TRUE(player.WaitFor([&] { return angler.FindLabel("txt_levelUpMenuInstruction"); }));
        player.Wait(0.5);
        angler.Tap(*angler.Menus().Canvas().Peek()->Object().GetBelow<OrvelButton>());
        ASSERT_TRUE(player.Tap("OK"));
        EXPECT_EQ(player.WaitFor([&] { return player.FindButton("txt_newLocationButton"); }, 3), level == 7);
    }
}

TEST_F(FishingTest, TheSceneShowsTheRightTimeOfDayAsSoonAsThePlayerJoins) {
    ASSERT_TRUE(player.SignInAsGuest());
    server::Store(Server.Folder() + "/server.db").Change("UPDATE users SET last_stage = 'gameStageAdventure1'");
    std::set<MeteoStatus> seen;
    for (int i = 0; i < 5; ++i) { // the light changes on the hour, but the day lasts two hours
        player.End();
        Clock::Hold(Clock::UtcTicks() + 3600 * TICKS_PER_SECOND);
        player.Begin();
        ASSERT_TRUE(player.WaitFor([&] { return player.IsInRoom(); }));
        player.Wait(0.1);
        World& world = player.Game()->World();
        MeteoStatus hour = world.EnvironmentManager().GetCurrentMeteoStatus();
        SCOPED_TRACE("Light: " + std::string(EnumUtil::Name(hour)));
        seen.insert(hour);
        auto isFading = [&] { return world.Object().FindBelow("Fader")->Get<SpriteRenderer>()->Sprite() != nullptr; };
        auto light = [&] { return player.Game()->GameCamera().Camera().Light; };
        Color first = light();
        EXPECT_FALSE(isFading());
        player.Wait(3);
        EXPECT_EQ(light(), first);
        world.EnvironmentManager().SetMeteoStatus(hour == MeteoStatus::Day ? MeteoStatus::Night : MeteoStatus::Day);
        player.Wait(0.1);
        EXPECT_TRUE(isFading()) << "The light does not fade for players who are already in the room";
    }
    EXPECT_GE(seen.size(), 4u);
}

TEST_F(FishingTest, LanternsBurnInTheDarkExceptInPowerSavingMode) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    auto& lamp = *angler.Boat().Object().GetBelow<Lantern>()->Object().Get<SpriteRenderer>();
    std::string burns;
    for (MeteoStatus hour : {MeteoStatus::Dawn, MeteoStatus::Day, MeteoStatus::Dusk, MeteoStatus::Rain,
                             MeteoStatus::Storm, MeteoStatus::Night}) {
        player.Game()->World().EnvironmentManager().SetMeteoStatus(hour);
        player.Wait(2.1);
        if (lamp.Tint().A > 0) burns += std::string(EnumUtil::Name(hour)) + " ";
    }
    EXPECT_EQ(burns, "Storm Night ");
    FrameRateSetup::SetLowPower(true);
    player.Frame();
    FrameRateSetup::SetLowPower(false);
    EXPECT_EQ(lamp.Tint().A, 0);
}

}
}
