// Two clients on one screen, as in a development run. Each player sees what the other does, and both know whether they
// are friends, even if one of them has a slow connection.

#include "accounts_services/friends/social_manager.h"
#include "accounts_services/friends/widget_user_compact.h"
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/shell/backend_context.h"
#include "backend/vrask_manager.h"
#include "common/mathfx.h"
#include "economy/leaderboards/fisher_score_widgets.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_parameters.h"
#include "hud/boat_hud.h"
#include "hud/chat/chat_manager.h"
#include "hud/chat/widget_chat_game_overlay.h"
#include "hud/chat/widget_emote_selector.h"
#include "hud/fish_hud.h"
#include "hud/menu/menu_constants.h"
#include "hud/widget_hud_avatar_tray.h"
#include "server/game/player.h"
#include "tests/game/angler.h"
#include "tests/server/faulty_proxy.h"

namespace tidewake {
namespace {

struct DevelopmentRun {
    DevelopmentRun() {
        setenv("TIDEWAKE_DEV", "1", 1);
        setenv("TIDEWAKE_CLIENTS", "2", 1);
    }
    ~DevelopmentRun() {
        unsetenv("TIDEWAKE_DEV");
        unsetenv("TIDEWAKE_CLIENTS");
    }
};

struct TwoPeopleTest : testing::Test {
    LogCapture Log;
    DevelopmentRun Together;
    InProcessServer Server;
    FaultyProxy Rest{OwnAddress(), AddressBehind(252), 8080}, Sea{OwnAddress(), AddressBehind(252), 8090};
    ScriptedPlayer Player;
    Angler Fisher{Player};
    enum Person { Ann, Ben };

    explicit TwoPeopleTest(int simulatedPlayers = 0, bool teaches = false)
        : Server(simulatedPlayers, AddressBehind(252), teaches) {
        for (FaultyProxy* proxy : {&Rest, &Sea}) Server.Others.push_back([proxy] { return proxy->RunReady(); });
    }

    GameContext* Game(Person person) { return Player.Turn = person, Player.Game(); }
    std::string Uid(Person person) { return Game(person)->PlayerUID(); }
    std::string Name(Person person) { return Game(person)->Backend().CurrentUser()->PlayerName; }
    bool AreInRooms() {
        return Player.WaitFor([&] { return Game(Ann) && Game(Ben) && Boat(Ann, Ann) && Boat(Ben, Ben); });
    }
    bool SignIn() {
        for (Person person : {Ann, Ben}) {
            Player.Turn = person;
            if (!Player.SignInAsGuest()) return false;
        }
        return AreInRooms();
    }
    BoatEntity* Boat(Person owner, Person seenBy) {
        for (BoatEntity* boat : Game(seenBy)->EntityManager().GetEntitiesByType<BoatEntity>())
            if (boat->OwnerId() == Game(owner)->ClientId() && boat->Hook()) return boat;
        return nullptr;
    }
    std::string Stage(Person person) { return Game(person)->GameParameters().GameStageConfig.Id; }
    template<class Change> bool Return(Change change) { // restarts clients and server, with changes to the database
        Player.End();
        Server.End();
        {
            server::Store store(Server.Folder() + "/server.db");
            change(store);
        }
        Server.Start();
        Player.Begin();
        return AreInRooms();
    }
    bool SeeEachOther() {
        return Player.WaitFor([&] { return Game(Ann) && Game(Ben) && Boat(Ann, Ben) && Boat(Ben, Ann); });
    }
    bool IsFriend(Person person, const std::string& uid) { return Game(person)->SocialManager().IsFriend(uid); }

    template<class Find> bool TapFound(Person person, Find find) {
        Player.Turn = person;
        if (!Player.WaitFor([&] { return find(); }, 10)) return false;
        Player.Wait(0.6); // until the widget is laid out
        if (!find()) return false;
        Player.Tap(find()->GetScreenPosition());
        Player.Wait(0.5);
        return true;
    }
    bool Tap(Person person, const std::string& label) {
        return TapFound(person, [&] { return Player.FindButton(label); });
    }
    bool Tap(Person person, OrvelWidget& widget) {
        return TapFound(person, [&] { return &widget; });
    }
    bool TapName(Person person, const std::string& name) { // taps this name, wherever it is shown
        return TapFound(person, [&] { return Fisher.FindLabel(name, Fisher.Menus().Canvas().Peek()->Object()); });
    }
    template<class Widget> bool TapA(Person person) {
        return TapFound(person, [&] { return Fisher.Menus().Canvas().Peek()->Object().template GetBelow<Widget>(); });
    }
    void BackToSea(Person person) { // closes popups by tapping outside them
        Player.Turn = person;
        for (int i = 0; i < 5 && !Fisher.IsAtSea(); ++i) {
            Player.Tap(Fisher.Menus().HudView().GetScreenPosition() + Vec2{-250, -230});
            Player.Wait(0.5);
        }
        EXPECT_TRUE(Fisher.IsAtSea()) << "Open view: " << Fisher.Menus().Canvas().Peek()->TypeName();
    }
    // Finds the button over a boat. The one over the player's own boat opens the quick chat. The one over the boat that
    // the camera follows opens the details of its player.
    OrvelButton* OverBoat(bool isOwn) {
        OrvelButton* found = nullptr;
        Player.Own().ForEachBelow<BoatHudView>([&](BoatHudView& view) {
            if (isOwn != bool(view.Object().GetBelow<WidgetEmoteSelector>())) return;
            view.Object().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
                if (!found && button.IsVisible()) found = &button;
            });
        });
        return found;
    }
    bool OpenFriends(Person person) {
        Player.Turn = person;
        return Tap(person, *Fisher.Menus().HudView().AvatarsTray->FriendButton);
    }
    void Type(const std::string& words) {
        DeviceInput::Type(words);
        Player.Wait(0.2);
        DeviceInput::PressKey(KeyCode::Return, true);
        Player.Wait(0.1);
        DeviceInput::PressKey(KeyCode::Return, false);
    }
    // Returns whether this player sees the other's name, both at the boat and in the avatar tray, in the colour of
    // friends or of strangers.
    bool Reads(Person person, const std::string& name, bool isFriend) {
        Player.Turn = person;
        Color colour = ColorUtil::Parse(MenuConstants::ColorFromUsername(false, isFriend));
        auto stands = [&](SceneObject& there) {
            bool found = false;
            there.ForEachBelow<OrvelLabel>([&](OrvelLabel& label) {
                if (!label.IsVisible() || !label.GetTextRenderer()) return;
                TextMesh& text = label.GetTextRenderer()->GetTextMesh();
                found |= text.Text().starts_with(name) && text.Settings().Face == colour;
            });
            return found;
        };
        bool isAtBoat = false;
        Player.Own().ForEachBelow<BoatHudView>(
            [&](BoatHudView& view) { isAtBoat |= !view.IsOwn() && stands(view.Object()); });
        return isAtBoat && stands(Fisher.Menus().HudView().AvatarsTray->Object());
    }
    // True if these words appear over the speaker's boat.
    bool Sees(Person person, const std::string& words, Person speaker) {
        Player.Turn = person;
        auto isThere = [&] {
            bool found = false;
            Player.Own().ForEachBelow<BoatHudView>([&](BoatHudView& view) {
                found |= view.IsOwn() == (person == speaker) && Fisher.FindLabel(words, view.Object());
            });
            return found;
        };
        return Player.WaitFor(isThere, 3);
    }
};

TEST_F(TwoPeopleTest, TheEnterKeyAffectsOnlyTheGameUnderTheMouseInASplitScreen) {
    for (Person person : {Ann, Ben}) ASSERT_TRUE(Tap(person, "txt_registrationLoginGuest"));
    auto button = [&](Person person) { return Player.Turn = person, Player.FindButton("txt_registrationSubmit"); };
    ASSERT_TRUE(Player.WaitFor([&] { return button(Ann) && button(Ben); }));
    DeviceInput::MoveMouse(button(Ann)->GetScreenPosition());
    Type("");
    EXPECT_TRUE(!button(Ann) && button(Ben));
}

TEST_F(TwoPeopleTest, APlayerCanInviteMuteAndRemoveAFriend) {
    ASSERT_TRUE(SignIn());
    std::string ann = Uid(Ann), ben = Uid(Ben);
    ASSERT_TRUE(Return([&](server::Store& store) { // a level with the pass, which Ann needs to write messages
        store.Change("UPDATE users SET xp = 360, last_stage = 'gameStageAdventure' || (1 + (uid = ?))", {ben});
    }));
    for (Person person : {Ann, Ben}) {
        Player.Turn = person;
        EXPECT_TRUE(Fisher.TakeRewards());
    }
    // Ann pastes Ben's whole invitation.
    ASSERT_TRUE(OpenFriends(Ann) && Tap(Ann, "txt_friendsAddButton"));
    DeviceInput::Type("Come fishing with me! https://tidewake.example/addfriend/" + ben + " ");
    ASSERT_TRUE(Tap(Ann, "txt_continue"));
    EXPECT_TRUE(Player.WaitFor([&] { return IsFriend(Ann, ben); }, 5));
    ASSERT_TRUE(TapA<WidgetUserCompact>(Ann));
    Rest.Delay(0.3);
    ASSERT_TRUE(Player.WaitFor([&] { return Player.FindButton("txt_friendInvite"); }, 5));
    Player.Wait(0.6);
    Vec2 invite = Player.FindButton("txt_friendInvite")->GetScreenPosition();
    for (int i = 0; i < 2; ++i) Player.Tap(invite);
    Player.Wait(2);
    Fisher.Menus().Canvas().Pop(); // the message that Ben is invited, which must come only once
    EXPECT_FALSE(Fisher.FindLabel("txt_friendInvitedTitle"));
    BackToSea(Ann);

    // Ben joins Ann, over a slow connection.
    Rest.Delay(0.3);
    Sea.DelayNewCallers(0.3);
    ASSERT_TRUE(Tap(Ben, "txt_joinServerInviteConfirmLabel"));
    ASSERT_TRUE(SeeEachOther());
    EXPECT_FALSE(Preferences::HasKey("Invitation")); // otherwise the next start would lead to Ann again
    BackToSea(Ben);                                  // closes the bait offer that has opened

    // Ann invites Ben again, although he is already there.
    Game(Ann)->Backend().VraskManager()->Invite(ben, {});
    Player.Turn = Ben;
    EXPECT_FALSE(Player.WaitFor([&] { return Player.FindButton("txt_joinServerInviteConfirmLabel"); }, 8));
    EXPECT_FALSE(Preferences::HasKey("Invitation"));

    // Ann chats with Ben, who then mutes her.
    ASSERT_TRUE(TapFound(Ann, [&] { return OverBoat(true); }) && Tap(Ann, "..."));
    Type("Hello!");
    EXPECT_TRUE(Sees(Ben, "Hello!", Ann));
    ASSERT_TRUE(TapFound(Ben, [&] { return OverBoat(true); }) && Tap(Ben, "txt_emoteThanks"));
    EXPECT_TRUE(Sees(Ann, "Thanks!", Ben));
    ASSERT_TRUE(TapFound(Ben, [&] {
        return Fisher.FindLabel(Name(Ann), (Player.Turn = Ben, Fisher.Menus().HudView().AvatarsTray->Object()));
    }));
    ASSERT_TRUE(TapFound(Ben, [&] { return OverBoat(false); }) && Tap(Ben, "txt_userDetailsMuteButton"));
    BackToSea(Ben);
    Type("Hello again!");
    EXPECT_TRUE(Sees(Ann, "Hello again!", Ann));
    EXPECT_FALSE(Sees(Ben, "Hello again!", Ann));

    // Ann is asked whether to remove Ben. A tap outside the question closes only the question.
    Player.Turn = Ann;
    Fisher.Menus().HudView().ChatWindow->SetVisible(false);
    ASSERT_TRUE(OpenFriends(Ann) && TapA<WidgetUserCompact>(Ann) && Tap(Ann, "txt_friendRemoveConfirmationButton"));
    Player.Tap(Fisher.Menus().HudView().GetScreenPosition() + Vec2{-250, -230});
    Player.Wait(0.5);
    EXPECT_TRUE(Player.FindButton("txt_friendInvite") && !Player.FindButton("txt_friendRemoveMenuCancel"));
    BackToSea(Ann);

    // Ann removes Ben while the friend list that she has requested is still on its way.
    Rest.Delay(2);
    ASSERT_TRUE(OpenFriends(Ann));
    // True if the friend list has a section for players in the room who are not friends
    auto isStranger = [&] { return Fisher.FindLabel("txt_friendsSuggestionTitle"); };
    EXPECT_FALSE(isStranger());
    ASSERT_TRUE(TapA<WidgetUserCompact>(Ann));
    ASSERT_TRUE(Tap(Ann, "txt_friendRemoveConfirmationButton") && Tap(Ann, "txt_friendRemoveConfirmationButton"));
    EXPECT_FALSE(IsFriend(Ann, ben));
    Player.Wait(10);
    EXPECT_FALSE(IsFriend(Ann, ben));
    EXPECT_TRUE(isStranger());
    Rest.Delay(0);
    Player.StartAgain();
    ASSERT_TRUE(AreInRooms());
    Player.Wait(2);
    EXPECT_FALSE(IsFriend(Ann, ben) || IsFriend(Ben, ann));
    EXPECT_TRUE(Game(Ben)->ChatManager().IsUserMuted(ann));
}

TEST_F(TwoPeopleTest, TheFriendListIsUpToDateWhenThePlayerOpensIt) {
    ASSERT_TRUE(SignIn() && SeeEachOther());
    auto shows = [&](const char* words) {
        EXPECT_TRUE(OpenFriends(Ann));
        Player.Wait(1);
        bool isShown = Fisher.FindLabel(words);
        BackToSea(Ann);
        return isShown;
    };

    // Ben is in Ann's room, but her client's record of where he is has become old.
    User& known = *Game(Ann)->SocialManager().GetCachedUser(Uid(Ben));
    known.PlayerRecord->UpdateDateTime = known.PlayerRecord->UpdateDateTime.AddSeconds(-400);
    Rest.Delay(2);
    EXPECT_TRUE(shows("txt_friendsOnline"));
    Rest.Delay(0);

    auto findAdd = [&] { // the button next to the other player's card
        OrvelButton* add = nullptr;
        if (auto* card = Fisher.Menus().Canvas().Peek()->Object().GetBelow<WidgetUserCompact>())
            card->Parent()->Object().ForEachBelow<OrvelButton>([&](OrvelButton& one) { add = &one; });
        return add;
    };
    std::string ben = Uid(Ben);
    ASSERT_TRUE(OpenFriends(Ann) && TapA<WidgetUserCompact>(Ann)); // a tap on a stranger's card opens nothing
    ASSERT_TRUE(TapFound(Ann, findAdd));
    EXPECT_TRUE(Player.WaitFor([&] { return IsFriend(Ann, ben); }, 5));

    // The list changes just before Ann taps. Her tap was not meant for the player who is there now.
    Game(Ann)->SocialManager().RemoveFriend(ben);
    ASSERT_TRUE(Player.WaitFor([&] { return Fisher.FindLabel("txt_friendsSuggestionTitle"); }, 5));
    Player.Frame();
    Player.Tap(findAdd()->GetScreenPosition());
    Player.Wait(1);
    EXPECT_FALSE(IsFriend(Ann, ben));
    ASSERT_TRUE(TapFound(Ann, findAdd));
    EXPECT_TRUE(Player.WaitFor([&] { return IsFriend(Ann, ben); }, 5));
    BackToSea(Ann);
    EXPECT_FALSE(shows("txt_friendsSuggestionTitle"));

    // Opening the list requests it again. Updates that arrive before the reply must not make Ben look offline.
    Rest.Delay(0.3);
    ASSERT_TRUE(OpenFriends(Ann));
    for (int i = 0; i < 90; ++i) {
        Game(Ann)->SocialManager().Events().UsersReceivedEvent.Raise({});
        Player.Frame();
        ASSERT_TRUE(Fisher.FindLabel("txt_friendsOnline")) << "Ben looks offline in frame " << i;
    }
    Rest.Delay(0);
    BackToSea(Ann);

    // Changes that Ben makes are there when Ann opens the list.
    ASSERT_TRUE(OpenFriends(Ben) && Player.WaitFor([&] { return IsFriend(Ben, Uid(Ann)); }, 5));
    BackToSea(Ben);
    Game(Ben)->SocialManager().RemoveFriend(Uid(Ann));
    Player.Wait(1);
    EXPECT_TRUE(shows("txt_friendsSuggestionTitle"));
    Game(Ben)->SocialManager().AddFriend(Uid(Ann));
    Player.Wait(1);
    EXPECT_FALSE(shows("txt_friendsSuggestionTitle"));

    // An update arrives while Ann's finger is on Ben's card. The tap must still open his details.
    ASSERT_TRUE(OpenFriends(Ann));
    Player.Wait(1);
    auto& card = *Fisher.Menus().Canvas().Peek()->Object().GetBelow<WidgetUserCompact>();
    DeviceInput::MoveTouch(1, card.GetScreenPosition());
    Player.Wait(0.05);
    Game(Ann)->SocialManager().Events().UsersReceivedEvent.Raise({});
    Player.Wait(0.05);
    DeviceInput::EndTouch(1);
    Player.Wait(0.5);
    EXPECT_TRUE(Player.FindButton("txt_friendJoin"));
    BackToSea(Ann);

    Player.Turn = Ben;
    Player.Own().Destroy();
    Player.Wait(2);
    EXPECT_FALSE(shows("txt_friendsOnline"));
    ASSERT_TRUE(OpenFriends(Ann));
    PlayerRecord record; // as if Ben had left only now
    record.UID = ben, record.RoomID = "left", record.UpdateDateTime = DateTime::UtcNow();
    Game(Ann)->SocialManager().GetFriend(ben)->PublicUser->UpdateServerInfo(record);
    Game(Ann)->SocialManager().Events().UsersReceivedEvent.Raise({});
    ASSERT_TRUE(TapA<WidgetUserCompact>(Ann) && Player.Tap("txt_friendJoin"));
    Player.Wait(1);
    EXPECT_TRUE(Player.FindButton("txt_friendJoinOffline"));
    EXPECT_FALSE(Fisher.FindLabel("txt_friendsOnline")); // the list behind the popup shows Ben as offline, too
}

TEST_F(TwoPeopleTest, APlayerWhoLeavesTheRoomIsNoLongerSuggestedAsAFriend) {
    ASSERT_TRUE(SignIn() && SeeEachOther() && OpenFriends(Ann));
    auto isListed = [&] {
        Player.Turn = Ann;
        return Fisher.FindLabel("txt_friendsSuggestionTitle");
    };
    EXPECT_TRUE(Player.WaitFor([&] { return isListed(); }, 5));
    Player.Turn = Ben;
    Player.Own().Destroy();
    EXPECT_TRUE(Player.WaitFor([&] { return !isListed(); }, 5));
}

TEST_F(TwoPeopleTest, FriendsWhoJoinEachOtherAtTheSameTimeEndUpTogether) {
    ASSERT_TRUE(SignIn());
    std::string ann = Uid(Ann), ben = Uid(Ben);
    ASSERT_TRUE(Return([&](server::Store& store) {
        store.Change("UPDATE users SET xp = 200, last_stage = 'gameStageAdventure' || (1 + (uid = ?))", {ben});
        store.Change("INSERT INTO friends (uid, friend) VALUES (?1, ?2), (?2, ?1)", {ann, ben});
    }));
    std::vector<Vec2> join;
    for (Person person : {Ann, Ben}) {
        Player.Turn = person;
        EXPECT_TRUE(Fisher.TakeRewards());
        ASSERT_TRUE(OpenFriends(person) && TapA<WidgetUserCompact>(person) && Player.FindButton("txt_friendJoin"));
        join.push_back(Player.FindButton("txt_friendJoin")->GetScreenPosition());
    }
    Weak<GameContext> bens = *Game(Ben);
    Player.Tap(join[Ann]);
    Player.Wait(0.3);
    Player.Tap(join[Ben]);
    Player.Wait(5);
    ASSERT_TRUE(SeeEachOther());
    EXPECT_TRUE(bens.Live()); // Ben has stayed in his room, where Ann has joined him
    Player.Turn = Ben;
    EXPECT_TRUE(Fisher.IsAtSea());
    BackToSea(Ann); // closes the bait offer that has opened

    // Ben sails to another stage while Ann has the friend list open.
    ASSERT_TRUE(OpenFriends(Ann));
    const std::string next = "gameStageAdventure" + std::string(Stage(Ann).ends_with("1") ? "2" : "1");
    Game(Ben)->ConnectToGameStage(next);
    const std::string& place = Game(Ann)->Databases().GameStageDB().Find(next)->TitleId();
    EXPECT_TRUE(Player.WaitFor([&] { return Fisher.FindLabel(Game(Ann)->Localization().GetString(place)); }, 5));
    BackToSea(Ann);

    // Ben invites Ann, who postpones the invitation. Then he joins her instead. Her client must delete the invitation.
    // Otherwise, the next start of the game would lead to Ben again.
    ASSERT_TRUE(Player.WaitFor([&] { return Game(Ben) && Stage(Ben) == next; }));
    Game(Ben)->Backend().VraskManager()->Invite(ann, {});
    ASSERT_TRUE(Tap(Ann, "txt_joinServerInviteCancelLabel"));
    EXPECT_TRUE(Preferences::HasKey("Invitation"));
    Game(Ben)->ConnectToRoom(ann);
    ASSERT_TRUE(SeeEachOther());
    EXPECT_FALSE(Preferences::HasKey("Invitation"));
}

TEST_F(TwoPeopleTest, NewNamesAndFriendshipsAreShownInTheRoomAtOnce) {
    ASSERT_TRUE(SignIn());
    std::string ann = Uid(Ann), ben = Uid(Ben);
    ASSERT_TRUE(Return([&](server::Store& store) {
        store.Change("INSERT INTO friends (uid, friend) VALUES (?1, ?2), (?2, ?1)", {ann, ben});
    }));
    ASSERT_TRUE(SeeEachOther());
    // The server's reply to this request contains the player's own info, which must not change how names are shown.
    for (Person person : {Ann, Ben}) Game(person)->ClientContext().SendBaitMultiplierRequest(2);
    Player.Wait(2);
    EXPECT_TRUE(Reads(Ann, Name(Ben), true));
    EXPECT_TRUE(Reads(Ben, Name(Ann), true));

    Game(Ann)->Backend().ChangeName("Captain Ann", {}, {});
    Player.Wait(2);
    EXPECT_TRUE(Reads(Ben, "Captain Ann", true));
    Game(Ben)->SocialManager().RemoveFriend(ann);
    Player.Wait(2);
    EXPECT_TRUE(Reads(Ann, Name(Ben), false));
    EXPECT_TRUE(Reads(Ben, "Captain Ann", false));
    Game(Ben)->SocialManager().AddFriend(ann);
    Player.Wait(2);
    EXPECT_TRUE(Reads(Ann, Name(Ben), true));

    // Ann comes back under another name.
    BackendContext& account = Game(Ann)->Backend();
    Game(Ann)->Reconnect();
    ASSERT_TRUE(Player.WaitFor([&] { return !Game(Ann); }));
    account.ChangeName("Anna", {}, {});
    ASSERT_TRUE(SeeEachOther());
    Player.Wait(2);
    EXPECT_TRUE(Reads(Ben, "Anna", true));
}

TEST_F(TwoPeopleTest, ManyNewPlayersInARoomDoNotDisconnectTheOthers) {
    ASSERT_TRUE(SignIn());
    uint64_t same = Game(Ann)->ClientId();
    server::Store(Server.Folder() + "/server.db")
        .Change("INSERT INTO users (uid, name, first_login, last_login) VALUES ('guest349', 'Last', '', '')");
    for (int i = 100; i < 350; ++i) {
        // The client does this for each player who joins.
        Game(Ann)->SocialManager().GetPublicUser("guest" + std::to_string(i));
        Player.Wait(0.05);
        ASSERT_TRUE(Game(Ann) && Game(Ann)->ClientId() == same)
            << "Ann was disconnected after " << i - 99 << " new players";
    }
    Player.Wait(2);
    EXPECT_TRUE(Game(Ann)->SocialManager().GetCachedUser("guest349"));
}

TEST_F(TwoPeopleTest, AcceptingAnInvitationTooLateSaysThatTheHostHasLeft) {
    ASSERT_TRUE(SignIn());
    std::string ann = Uid(Ann), ben = Uid(Ben);
    ASSERT_TRUE(Return([&](server::Store& store) {
        store.Change("UPDATE users SET xp = 200, last_stage = 'gameStageAdventure2' WHERE uid = ?", {ann});
        store.Change("INSERT INTO friends (uid, friend) VALUES (?1, ?2), (?2, ?1)", {ann, ben});
    }));
    std::string place = Stage(Ann);
    Player.Turn = Ben;
    EXPECT_TRUE(Fisher.TakeRewards());
    Game(Ann)->Backend().VraskManager()->Invite(ben, {});
    Player.Turn = Ben;
    ASSERT_TRUE(Player.WaitFor([&] { return Player.FindButton("txt_joinServerInviteConfirmLabel"); }, 10));
    Player.Turn = Ann;
    Player.Own().Destroy();
    ASSERT_TRUE(Tap(Ben, "txt_joinServerInviteConfirmLabel"));
    EXPECT_TRUE(Player.WaitFor([&] { return Fisher.FindLabel("txt_friendJoinDescOffline"); }, 20));
    EXPECT_EQ(Stage(Ben), place);
}

TEST_F(TwoPeopleTest, APlayersDetailsShowTheCurrentBoatAndStatus) {
    ASSERT_TRUE(SignIn());
    std::string ben = Uid(Ben);
    ASSERT_TRUE(Return([&](server::Store& store) {
        store.Change("INSERT INTO kits (uid, gear, effects, attributes) VALUES (?, ?, '', 0)",
                     {ben, CRC::CRC16("boatTug")});
    }));
    ASSERT_TRUE(SeeEachOther() && TapName(Ann, Name(Ben)) && TapFound(Ann, [&] { return OverBoat(false); }));
    auto showsTug = [&] {
        bool found = false;
        Player.Turn = Ann;
        Fisher.Menus().Canvas().Peek()->Object().ForEachBelow<SpriteRenderer>([&](SpriteRenderer& sprite) {
            found |= sprite.Sprite() == Resources::FindPicture("Boats/Game/BoatTug/front");
        });
        return found;
    };
    auto isAtSea = [&] {
        Player.Turn = Ann;
        return Fisher.FindLabel("txt_friendsOnline");
    };
    EXPECT_TRUE(isAtSea());
    EXPECT_FALSE(showsTug());

    // Ben changes his boat.
    GameContext& game = *Game(Ben);
    game.ClientContext().SendKitInventoryRequest(GoodsType::Boat);
    ASSERT_TRUE(Player.WaitFor([&] {
        for (auto& [id, kit] : game.KitManager().GetInventory())
            if (kit->GearConfig().Id == "boatTug") return game.KitManager().GetMyLoadout()->ChangeKit(*kit), true;
        return false;
    }));
    game.Reconnect();
    EXPECT_TRUE(Player.WaitFor(showsTug, 10));
    EXPECT_TRUE(isAtSea());

    Player.Turn = Ben;
    Player.Own().Destroy();
    EXPECT_TRUE(Player.WaitFor([&] { return !isAtSea(); }, 5));
}

TEST_F(TwoPeopleTest, APlayerCanReportAnother) {
    ASSERT_TRUE(SignIn() && SeeEachOther());
    std::string ann = Uid(Ann), ben = Uid(Ben);
    ASSERT_TRUE(TapName(Ben, Name(Ann)) && TapFound(Ben, [&] { return OverBoat(false); }));
    ASSERT_TRUE(Tap(Ben, "txt_userReportButton") && Tap(Ben, "txt_userReportReasonCheating"));
    EXPECT_TRUE(Fisher.FindLabel("txt_userReportThanksTitle"));
    server::Store store(Server.Folder() + "/server.db");
    auto reports = store.Select("SELECT uid, reporter, reason FROM reports");
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].Text(0) + reports[0].Text(1), ann + ben);
    EXPECT_EQ(ReportUserReason(reports[0].Number(2)), ReportUserReason::Cheating);
    Fisher.Menus().Canvas().Pop();
    EXPECT_TRUE(Player.FindButton("txt_userReportButton")); // the list of reasons has closed
}

struct FullRoomTest : TwoPeopleTest {
    FullRoomTest() : TwoPeopleTest(7) {}
};

TEST_F(FullRoomTest, ALowLevelPlayerCanJoinAFriendOnAHighLevelStage) {
    const std::string far = "gameStageAdventure8", home = GameStageDatabase::AdventureFirstGameStageID;
    ASSERT_TRUE(SignIn());
    std::string ann = Uid(Ann), ben = Uid(Ben);
    ASSERT_TRUE(Return([&](server::Store& store) {
        store.Change("UPDATE users SET xp = 65535, last_stage = ? WHERE uid = ?", {far, ann});
        store.Change("INSERT INTO friends (uid, friend) VALUES (?1, ?2), (?2, ?1)", {ann, ben});
    }));
    ASSERT_EQ(Stage(Ann) + Stage(Ben), far + home);
    Player.Turn = Ben;
    EXPECT_TRUE(Fisher.TakeRewards());
    ASSERT_TRUE(OpenFriends(Ben) && TapA<WidgetUserCompact>(Ben) && Tap(Ben, "txt_friendJoin"));
    ASSERT_TRUE(SeeEachOther());

    // Ann returns to the first stage, and then Ben's connection drops.
    Game(Ann)->ConnectToGameStage(home);
    ASSERT_TRUE(Player.WaitFor([&] { return Game(Ann) && Stage(Ann) == home; }));
    Weak<GameContext> before = *Game(Ben);
    Sea.Cut();
    ASSERT_TRUE(Player.WaitFor([&] { return !before.Live(); }) && AreInRooms());
    EXPECT_EQ(Stage(Ben), far);
    ASSERT_TRUE(Return([](server::Store&) {}));
    EXPECT_EQ(Stage(Ben), home);
}

TEST_F(TwoPeopleTest, JoiningAFriendInAFullRoomShowsAMessage) {
    auto shrink = [](const char*, auto& table) { // each room has space for only one player
        if constexpr (std::is_same_v<std::decay_t<decltype(table)>, GameStageDatabase>) {
            auto toOne = [](const char*, auto& stages) {
                for (GameStageConfig& stage : stages) stage.MaxPlayerCount = 1;
            };
            table.Fields(toOne);
        }
    };
    Server.Tables().Fields(shrink);
    ASSERT_TRUE(SignIn());
    std::string ann = Uid(Ann), ben = Uid(Ben);
    Game(Ben)->SocialManager().AddFriend(ann);
    auto isTold = [&] { return Fisher.FindLabel("txt_friendRoomFullMessage"); };
    Player.Wait(5);
    EXPECT_FALSE(isTold()); // Ben has not tried to join anybody
    BackToSea(Ben);

    ASSERT_TRUE(OpenFriends(Ben) && TapA<WidgetUserCompact>(Ben) && Tap(Ben, "txt_friendJoin"));
    EXPECT_TRUE(Player.WaitFor(isTold, 20));
    EXPECT_EQ(Stage(Ben), Stage(Ann));
    EXPECT_FALSE(Boat(Ann, Ben));
    BackToSea(Ben);

    auto accept = [&] {
        Game(Ann)->Backend().VraskManager()->Invite(ben, {});
        return Tap(Ben, "txt_joinServerInviteConfirmLabel");
    };
    ASSERT_TRUE(accept());
    EXPECT_TRUE(Player.WaitFor(isTold, 20));
    BackToSea(Ben);

    // If the server can't say who is in the room, the game just goes on.
    int failures = 0;
    Rest.Rewrite([&](std::string& words) {
        if (words.find(R"("Players")") == std::string::npos) return;
        words.replace(words.find("200"), 3, "500");
        ++failures;
    });
    ASSERT_TRUE(accept());
    EXPECT_TRUE(Player.WaitFor([&] { return failures; }, 20));
    Player.Wait(1);
    EXPECT_FALSE(isTold() || Player.FindButton("txt_backendReboot"));
}

TEST_F(FullRoomTest, LabelsOfBoatsAndFishNeverFlashAtTheScreenCentre) {
    int shown = 0, misplaced = 0;
    auto look = [&]<class View>(std::type_identity<View>) {
        Scene::Current().Root().ForEachBelow<View>([&](View& view) {
            bool isDrawn = false;
            view.Object().template ForEachBelow<Renderer>([&](Renderer& part) { isDrawn |= part.IsVisible(); });
            shown += isDrawn;
            misplaced += isDrawn && view.Object().Position().X == 0;
        });
    };
    Scene::Current().DrawEvent.Join(Fisher, [&] {
        look(std::type_identity<BoatHudView>());
        look(std::type_identity<FishHudView>());
    });
    ASSERT_TRUE(SignIn());
    Player.Wait(15); // meanwhile the simulated players fish
    EXPECT_GT(shown, 0);
    EXPECT_EQ(misplaced, 0);
}

struct LessonsTest : TwoPeopleTest {
    LessonsTest() : TwoPeopleTest(0, true) {}
};

TEST_F(LessonsTest, APlayerWhoHasFinishedTheTutorialCanStillJoinAFriendInATutorialRoom) {
    ASSERT_TRUE(SignIn());
    std::string ann = Uid(Ann), ben = Uid(Ben);
    ASSERT_TRUE(Return([&](server::Store& store) {
        store.Change("INSERT INTO friends (uid, friend) VALUES (?1, ?2), (?2, ?1)", {ann, ben});
        store.Change("INSERT INTO missions (uid, mission, day, redeemed, progress) VALUES (?, ?, 0, 1, 3)",
                     {ben, CRC::CRC16(MissionDatabase::TutorialMissionId)});
        store.Change("REPLACE INTO tutorials (uid, states) VALUES (?, ?)", {ben, server::Player::ALL_TUTORIALS});
        store.Change("INSERT INTO fish_book (uid, species, scale, count, level) VALUES (?, ?, 1500000, 1, 0)",
                     {ben, CRC::CRC16("fishGoldfish")});
    }));
    auto isSentAway = [&] { return Player.FindButton("txt_newLocationButton"); };
    ASSERT_TRUE(Tap(Ben, "txt_newLocationButton"));
    ASSERT_TRUE(Player.WaitFor([&] { return Game(Ben) && Stage(Ben) != Stage(Ann); }));
    Player.Turn = Ben;
    Player.Wait(2);
    // Ben's catches in the tutorial count for his score.
    EXPECT_FALSE(Fisher.FindLabel("0", Player.Own().GetBelow<WidgetPlayerFisherScore>()->Object()));
    EXPECT_FALSE(server::Store(Server.Folder() + "/server.db")
                     .Select("SELECT 1 FROM scores WHERE board = 'local:adventure:fishGoldfish' AND uid = ?", {ben})
                     .empty());
    Game(Ann)->Backend().VraskManager()->Invite(ben, {});
    ASSERT_TRUE(Tap(Ben, "txt_joinServerInviteConfirmLabel"));
    ASSERT_TRUE(SeeEachOther());
    Player.Turn = Ben;
    EXPECT_FALSE(Player.WaitFor(isSentAway, 5));
    EXPECT_TRUE(Game(Ben)->MissionManager().GetMissions().empty())
        << "The mission that Ben has completed is listed without progress";
}

TEST_F(TwoPeopleTest, PlayersSeeEachOthersBoatsAndHookedFish) {
    ASSERT_TRUE(SignIn() && SeeEachOther());
    GameContext &first = *Game(Ann), &second = *Game(Ben);

    // A player who reads the chat is shown as busy, and no popups open meanwhile.
    auto occupation = [&] {
        auto seen = first.ClientContext().ClientsManager().GetClient(second.ClientId());
        return seen ? seen->Config.CurrentOccupation : PlayerOccupation::None;
    };
    bool isAsked = false;
    for (bool isReading : {true, false}) {
        second.GameMenuContext().HudView().ChatWindow->SetVisible(isReading);
        if (isReading) second.GameMenuContext().DoWhenReady([&] { isAsked = true; });
        auto busyWith = isReading ? PlayerOccupation::Chat : PlayerOccupation::Fishing;
        EXPECT_TRUE(Player.WaitFor([&] { return occupation() == busyWith; }, 10));
        Player.Wait(0.3);
        EXPECT_NE(isAsked, isReading);
    }

    // Ann fishes, and Ben watches.
    Vec2 middle = first.GameCamera().Camera().WorldToScreen(first.GameCamera().Object().WorldPosition());
    ASSERT_TRUE(Player.WaitFor([&] { return Boat(Ann, Ann)->SM().IsIn(BoatStates::Idle); }));
    auto hooked = [&]() -> FishEntity* { // the fish on Ann's hook, as Ben's client shows it
        for (FishEntity* fish : second.EntityManager().GetEntitiesByType<FishEntity>())
            if (fish->OwnerId() == first.ClientId()) return fish;
        return nullptr;
    };
    for (int i = 0; i < 5 && !hooked(); ++i) {
        Player.Swipe({middle.X - 80, middle.Y + 60}, {middle.X + 100, middle.Y - 60});
        // A fish that is too strong for the rod gets away within half a second.
        if (Player.WaitFor([&] { return hooked(); }, 30)) Player.Wait(0.5);
    }
    ASSERT_TRUE(hooked());
    EXPECT_TRUE(Player.WaitFor([&] { // Ben's client may show the hook and the fish with different delays
        Vec3 hook = Boat(Ann, Ben)->Hook()->Position();
        return hook.Y < 0 && hooked() && (hook.XY() - hooked()->Position().XY()).Length() < 2;
    }));
    EXPECT_TRUE(Boat(Ben, Ben)->SM().IsIn(BoatStates::Idle));

    // Ben reels in his hook, in the other half of the screen.
    middle = second.GameCamera().Camera().WorldToScreen(second.GameCamera().Object().WorldPosition());
    BoatEntity& boat = *Boat(Ben, Ben);
    auto isIn = [&] { return boat.SM().IsIn(BoatStates::PostCollect); };
    for (int i = 0; i < 6 && !isIn(); ++i) { // again if a fish has broken the line
        Player.WaitFor([&] { return boat.SM().IsIn(BoatStates::Idle) && boat.CanCast(); }, 10);
        Player.Swipe({middle.X - 80, middle.Y + 60}, {middle.X + 100, middle.Y - 60});
        Player.Wait(1);
        DeviceInput::MoveTouch(1, middle);
        Player.WaitFor([&] { return isIn() || boat.SM().IsIn(BoatStates::Idle); }, 15);
        if (!isIn()) DeviceInput::EndTouch(1);
    }
    EXPECT_TRUE(isIn());
    DeviceInput::EndTouch(1);
    Player.Wait(0.1); // the finger may have steered the boat, which the camera follows

    // When the boats are in the same place, the names and chat messages of both players can be read, and don't cover
    // the button that opens the other player's details.
    Boat(Ben, Ben)->Object().SetPosition(Boat(Ann, Ben)->Position());
    second.GameplayManager().FollowBoat(Boat(Ann, Ben));
    std::string ann = Uid(Ann), ben = Uid(Ben);
    Player.Own().ForEachBelow<BoatHudView>([&](BoatHudView& view) {
        for (auto& uid : {ann, ben}) view.Say(uid, "Ahoy!");
    });
    Player.Wait(2);
    for (const char* written : {"{0}{1}", "Ahoy!"}) {
        std::vector<Bounds> places;
        Player.Own().ForEachBelow<OrvelLabel>([&](OrvelLabel& label) {
            if (label.GetText() == written) places.push_back(label.GetTextBounds());
        });
        ASSERT_EQ(places.size(), 2u) << "Text: " << written;
        EXPECT_GT(std::abs(places[0].Center().Y - places[1].Center().Y), places[0].Size().Y) << "Text: " << written;
        Bounds button = OverBoat(false)->WorldZone();
        for (const Bounds& place : places)
            EXPECT_TRUE(place.Max.Y <= button.Min.Y || place.Min.Y >= button.Max.Y) << "Text: " << written;
    }

    bool isBack = false; // true once the camera is back at Ben's own boat, after Ann's has gone
    second.GameplayManager().Events().BoatFollowedEvent.Join(
        Fisher, [&](BoatEntity& boat, bool begins) { isBack = begins && boat.IsMaster(); });
    Player.Turn = Ann;
    Player.Own().Destroy();
    EXPECT_TRUE(Player.WaitFor([&] { return isBack; }));
}

}
}
