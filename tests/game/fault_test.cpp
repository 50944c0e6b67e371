// Whatever goes wrong between client and servers, the player ends up in a room, or sees one message with one button
// that leads on.

#include "accounts_services/account/widget_player_info.h"
#include "accounts_services/friends/social_manager.h"
#include "app/session/clients_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/shell/backend_context.h"
#include "backend/cloud/cloud_auth_helper.h"
#include "backend/mailbox_manager.h"
#include "backend/token_manager.h"
#include "common/file_util.h"
#include "economy/shop/player_shop_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "engine/net/server_loop.h"
#include "fishing/fish/fish_entity.h"
#include "gamedata/game_databases.h"
#include "hud/boat_hud.h"
#include "hud/chat/speech_bubble.h"
#include "hud/settings/feedback_menu.h"
#include "hud/stages/choose_game_stage_menu.h"
#include "protocol/goods_messages.h"
#include "protocol/session_messages.h"
#include "protocol/web_socket_client.h"
#include "tests/game/angler.h"
#include "tests/game/player_totals.h"
#include "tests/server/faulty_proxy.h"
#include "ui/orvel_text_field.h"

namespace tidewake {
namespace {

const std::string SERVER_ADDRESS = AddressBehind(252), PROXY_ADDRESS = AddressBehind(253);

// A proxy in front of the backend. It can refuse all requests whose path starts with Path.
class RefusingProxy {
public:
    explicit RefusingProxy(InProcessServer& server) {
        EXPECT_TRUE(_loop.ListenHttp(PROXY_ADDRESS, 8080, [&](const ServerRequest& asked) -> ServerAnswer {
            if (Status && asked.Target.starts_with(Path)) return {Status, "https://shop.example/tidewake"};
            HttpRequest request(asked.Method, "http://" + SERVER_ADDRESS + ":8080" + asked.Target);
            if (!asked.Authorization.empty()) request.AddHeader("Authorization", asked.Authorization);
            if (!asked.Body.empty()) request.SetBody(asked.Body);
            request.Send();
            while (!request.IsDone()) NetworkThread::RunReady(), server.RunReady();
            return {request.Response().Status, request.Response().Body.value_or("")};
        }));
        server.Others.push_back([this] { return _loop.RunReady(); });
    }
    const char* Path = "/user/login";
    int Status = 0; // the HTTP status of refusals; 0: refuses nothing

private:
    ServerLoop _loop;
};

struct FaultTest : testing::Test {
    LogCapture Log;
    InProcessServer Server{0, SERVER_ADDRESS};
    RefusingProxy Refusals{Server};
    FaultyProxy Rest{OwnAddress(), PROXY_ADDRESS, 8080}, Sea{OwnAddress(), SERVER_ADDRESS, 8090};
    ScriptedPlayer Player;

    FaultTest() {
        for (FaultyProxy* proxy : {&Rest, &Sea}) Server.Others.push_back([proxy] { return proxy->RunReady(); });
    }

    bool IsAtSea() {
        auto* client = Player.TestScene().Root().GetBelow<ClientContext>();
        return client && client->GameContext() && client->IsConnected();
    }
    std::vector<OrvelButton*> Buttons() { // all buttons of system messages, not of the game below them
        std::vector<OrvelButton*> seen;
        GameContext* game = Player.Game();
        Player.TestScene().Root().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
            if (button.IsVisible() && button.Label() && !(game && button.Object().IsBelow(game->Object())))
                seen.push_back(&button);
        });
        return seen;
    }
    // Taps away any messages until the player is at sea.
    bool GetsBack(double seconds = 90) {
        double end = Clock::Seconds() + seconds;
        while (Clock::Seconds() < end) {
            if (Player.WaitFor([&] { return IsAtSea() || !Buttons().empty(); }, 10) && IsAtSea()) return true;
            Player.Wait(0.5); // until the message is laid out
            auto buttons = Buttons();
            if (buttons.empty()) continue;
            EXPECT_EQ(buttons.size(), 1u);
            Player.Tap(buttons[0]->GetScreenPosition());
        }
        return false;
    }
};

TEST_F(FaultTest, ThePlayerIsBackInARoomAfterAnyKindOfInterruption) {
    ASSERT_TRUE(Player.SignInAsGuest());
    Server.End();
    EXPECT_TRUE(Player.WaitFor([&] { return !IsAtSea(); }));
    Player.Wait(5);
    Server.Start();
    EXPECT_TRUE(GetsBack()) << Log.Text();

    for (int i = 0; i < 6; ++i) { // the connection drops again and again, as on a train
        Sea.Cut();
        EXPECT_TRUE(Player.WaitFor([&] { return !IsAtSea(); }, 5) && Player.WaitFor([&] { return IsAtSea(); }, 20))
            << "The player does not get back after disconnect " << i;
    }
    uint64_t same = Player.Game()->ClientId();
    Sea.Hold(true);
    Player.Wait(5);
    Sea.Hold(false);
    Player.Wait(2);
    EXPECT_TRUE(IsAtSea() && Player.Game()->ClientId() == same); // a silence of five seconds ends no session
    Sea.Hold(true);
    Player.Wait(60);
    Sea.Hold(false);
    EXPECT_TRUE(GetsBack()) << Log.Text();

    Player.TestScene().SetPaused(true);
    InProcessServer::Pass(60);
    Player.TestScene().SetPaused(false);
    Player.Wait(1);
    EXPECT_TRUE(GetsBack()) << Log.Text();

    // Two changes of room at once, one of them to a room that doesn't exist
    Player.Game()->ConnectToGameStage("gameStageAdventure1");
    Player.Game()->ConnectToRoom("nowhere");
    Player.Wait(3);
    EXPECT_TRUE(GetsBack()) << Log.Text();
}

TEST_F(FaultTest, PhoneNotificationsAreNotLostIfTheGameReconnectsInTheBackground) {
    ASSERT_TRUE(Player.SignInAsGuest());
    GameContext& game = *Player.Game();
    Player.TestScene().SetPaused(true);
    Server.End();
    server::Store(Server.Folder() + "/server.db")
        .Change(
            "INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) VALUES (?, 0, ?, ?, 0) "
            "ON CONFLICT DO UPDATE SET chest = excluded.chest, status = excluded.status",
            {game.PlayerUID(), game.Databases().ChestDB().GetConfigs().front().HashedID(), int(SlotStatus::Locked)});
    Server.Start();
    EXPECT_TRUE(Player.WaitFor([&] { return Log.Has("A chest is waiting to be unlocked."); })) << Log.Text();
}

TEST_F(FaultTest, SwitchingAppsDuringTheStartCausesNoErrorMessage) {
    ASSERT_TRUE(Player.SignInAsGuest());
    Rest.Delay(0.4);
    for (double moment = 0.2; moment < 4; moment += 0.4) {
        Player.StartAgain();
        Player.Wait(moment);
        // As if the phone had suspended the game for nine seconds: the next frame runs before any reply is read.
        Clock::Turn(9);
        Player.TestScene().RunFrame(9);
        EXPECT_TRUE(Player.WaitFor([&] { return IsAtSea() || !Buttons().empty(); }) && IsAtSea())
            << "The phone was suspended " << moment << " seconds after the start:\n"
            << Log.Text();
    }
}

TEST_F(FaultTest, ThePlayerCanStillEnterTheGameAfterAFailedLogin) {
    ASSERT_TRUE(Player.SignInAsGuest());
    for (int status : {401, 403, 500, 0}) { // 0: there is no reply at all
        Refusals.Status = status;
        Rest.HoldAnswers(!status);
        Player.StartAgain();
        ASSERT_TRUE(Player.WaitFor([&] { return !Buttons().empty(); }))
            << "HTTP status of the login (0: no reply): " << status << "\n"
            << Log.Text();
        EXPECT_EQ(Buttons().size(), 1u) << "HTTP status of the login (0: no reply): " << status;
        Refusals.Status = 0;
        Rest.HoldAnswers(false);
        if (status == 403) continue; // the server requires a newer version: the button opens the app store
        EXPECT_TRUE(GetsBack()) << "HTTP status of the login (0: no reply): " << status << "\n" << Log.Text();
    }
    for (const char* link : {"tidewake://", "://%%%", "http://x/?join=../../server.db&amp;&&=", "\xff\xfe"}) {
        Files::Write(Files::DataFolder() + "/link", link);
        Player.StartAgain();
        EXPECT_TRUE(GetsBack()) << "Link: " << link << "\n" << Log.Text();
    }
    std::string own = Player.Game()->PlayerUID();
    for (auto& [uid, answer] :
         {std::pair{std::string("nobody"), "txt_popupFriendNotFoundTitle"}, {own, "txt_popupFriendYourselfTitle"}}) {
        Files::Write(Files::DataFolder() + "/link", "https://tidewake.example/addfriend/" + uid);
        Player.StartAgain();
        Angler angler(Player);
        EXPECT_TRUE(Player.WaitFor([&] { return angler.FindLabel(answer); }))
            << "The message does not open: " << answer;
        Player.Wait(0.6);
        angler.Dismiss();
        EXPECT_TRUE(angler.IsAtSea() && !angler.FindLabel(answer)) << "The message does not close: " << answer;
    }
}

// If the client signed a guest out, the player would lose the account: signing in as a guest again creates a new one.
TEST_F(FaultTest, ThePlayerStaysSignedInIfAWiFiNetworkReturnsItsLoginPage) {
    ASSERT_TRUE(Player.SignInAsGuest());
    std::string uid = Player.Game()->PlayerUID();
    Refusals.Path = "/";
    Refusals.Status = 200; // as when a public network answers with its login page
    Sea.Cut();
    ASSERT_TRUE(Player.WaitFor([&] { return !Buttons().empty(); }));
    Refusals.Status = 0;
    EXPECT_TRUE(GetsBack()) << Log.Text();
    EXPECT_EQ(Player.Game()->PlayerUID(), uid);
}

TEST_F(FaultTest, TooMuchFeedbackInADayShowsAMessage) {
    ASSERT_TRUE(Player.SignInAsGuest());
    Player.Wait(1);
    GameMenuContext& menus = Player.Game()->GameMenuContext();
    menus.Canvas().Push(FeedbackMenuView::Create(menus, {1, 1, std::vector<uint8_t>(4)}));
    Refusals.Path = "/vrask/feedback";
    Refusals.Status = 429;
    Player.Wait(1);
    Angler angler(Player);
    angler.Tap(*angler.FindLabel("txt_feedbackSentimentHappy"));
    EXPECT_TRUE(Player.WaitFor([&] { return angler.FindLabel("txt_registrationErrorTooManyRequests"); }, 5));
}

TEST_F(FaultTest, ASecondDeviceDisconnectsTheFirstAndStaysConnected) {
    ASSERT_TRUE(Player.SignInAsGuest());
    auto& other = NewChild<WebSocketClient>(Player.TestScene().Root());
    Player.Game()->Backend().Token()->GetConnectionTokenForLatestPlayed(
        {other, [&](const SecureTokenServerResponse& token) {
             other.Setup(token, {});
             other.Send(NetworkMessageClientRegister{.ClientId = other.GetClientId()});
         }});
    Sea.Delay(0.1);
    ASSERT_TRUE(Player.WaitFor([&] { return other.IsConnected(); }));
    Sea.HoldAnswers(true); // so that the first device is told the reason and disconnected at the same time
    Sea.Delay(0);
    Player.Wait(2);
    Sea.HoldAnswers(false);
    EXPECT_TRUE(Player.WaitFor([&] { return Player.FindButton("txt_errorBrinehallOtherDeviceButton"); }, 5));
    EXPECT_TRUE(other.IsConnected());
}

TEST_F(FaultTest, FailedRequestsLoseNoDataAndAreRetriedOrReported) {
    ASSERT_TRUE(Player.SignInAsGuest());
    BackendContext& backend = Player.Game()->Backend();
    server::Store kept(Server.Folder() + "/server.db");
    kept.Change("INSERT INTO users (uid, name, first_login, last_login) VALUES ('ben', 'Ben', '', '')");
    ASSERT_TRUE(Player.WaitFor([&] { return backend.MailboxManager()->GetMessagesCount() > 0; }));
    Refusals.Status = 503;

    Refusals.Path = "/vrask/gamestages";
    OrvelCanvas& canvas = Player.Game()->GameMenuContext().Canvas();
    canvas.Push(ChooseGameStageMenuView::Create(Player.Game()->GameMenuContext()));
    Player.Wait(1);
    Refusals.Path = "/token/stats"; // this request returns the number of players on each stage
    EXPECT_TRUE(Player.WaitFor([&] { return canvas.Peek()->Object().GetBelow<WidgetGameStageButton>(); }, 6));
    Player.Wait(1);
    EXPECT_FALSE(Player.FindButton("txt_backendReboot"));
    Refusals.Path = "/mailbox/inbox";

    auto countLetters = [&] { return backend.MailboxManager()->GetMessagesCount(); };
    backend.MailboxManager()->Refresh();
    kept.Change("UPDATE inbox SET uid = 'ben'");
    Player.Wait(1);
    EXPECT_GT(countLetters(), 0);
    // Let requests for the inbox pass again, and refuse others instead. The client must now load the inbox without
    // another call of Refresh().
    Refusals.Path = "/user/friends";
    EXPECT_TRUE(Player.WaitFor([&] { return !countLetters(); }, 6));

    backend.SocialManager()->AddFriend("ben");
    EXPECT_TRUE(Player.WaitFor([&] { return Angler(Player).FindLabel("txt_errorCloudAuthConnectionTitle"); }, 5));
    kept.Change("INSERT INTO friends (uid, friend) VALUES (?, 'ben')", {Player.Game()->PlayerUID()});

    Refusals.Path = "/user/users/search";
    backend.SocialManager()->GetPublicUser("ben");
    Player.Wait(1);
    EXPECT_FALSE(backend.SocialManager()->GetCachedUser("ben"));
    // If the client can't find out where other players are, the game must not end.
    Refusals.Path = "/token/search";
    bool isMarked = false; // set by the event at which the HUD marks the friends in the room
    Tracked room;
    backend.SocialManager()->Events().FriendListReceivedEvent.Join(room, [&](auto&) { isMarked = true; });
    EXPECT_TRUE(Player.WaitFor([&] { return bool(backend.SocialManager()->GetCachedUser("ben")); }, 10));
    EXPECT_TRUE(Player.WaitFor([&] { return backend.SocialManager()->IsFriend("ben"); }, 5));
    Player.Wait(1);
    EXPECT_TRUE(isMarked);
    EXPECT_FALSE(Player.FindButton("txt_backendReboot"));
}

TEST_F(FaultTest, ALateMailListDoesNotBringBackDeletedMail) {
    ASSERT_TRUE(Player.SignInAsGuest());
    MailboxManager& letters = *Player.Game()->Backend().MailboxManager();
    ASSERT_TRUE(Player.WaitFor([&] { return letters.GetMessagesCount() > 0; }));
    Rest.DelayNewCallers(1);
    letters.Refresh();
    Player.Wait(1.2); // the reply with the old list is on its way to the client
    Rest.DelayNewCallers(0);
    server::Store(Server.Folder() + "/server.db").Change("DELETE FROM inbox");
    letters.Refresh();
    Player.Wait(0.5);
    EXPECT_EQ(letters.GetMessagesCount(), 0);
    Player.Wait(2);
    EXPECT_EQ(letters.GetMessagesCount(), 0);
}

struct NameTest : FaultTest {
    OrvelTextField& Field() { // the topmost text field
        Player.Wait(0.6);
        OrvelTextField* field = nullptr;
        Player.Own().ForEachBelow<OrvelTextField>([&](OrvelTextField& one) { field = &one; });
        return *field;
    }
    void Type(const char* text) {
        Player.Tap(Field().GetScreenPosition());
        DeviceInput::Type(text);
        Player.Wait(0.1);
    }
};

TEST_F(NameTest, TheNameFieldKeepsItsTextIfTheServerCannotSaveTheName) {
    ASSERT_TRUE(Player.Tap("txt_registrationLoginGuest"));
    ASSERT_TRUE(Player.WaitFor([&] { return Player.FindButton("txt_registrationSubmit"); }));
    Type("Ann"); // replaces the suggested name
    EXPECT_EQ(Field().GetText(), "Ann");
    Refusals.Path = "/user/playerinfo";
    Refusals.Status = 503;
    Rest.Delay(0.5);
    ASSERT_TRUE(Player.Tap("txt_registrationSubmit"));
    Player.Wait(0.3);
    EXPECT_TRUE(Player.TestScene().Root().GetBelow<SystemContext>()->Canvas().Peek())
        << "The screen is black while the name is sent";
    ASSERT_TRUE(Player.Tap("txt_errorCloudAuthConnectionRetryButton"));
    ASSERT_TRUE(Player.WaitFor([&] { return Player.FindButton("txt_registrationSubmit"); }));
    Type("a");
    EXPECT_EQ(Field().GetText(), "Anna");
    Refusals.Status = 0;
    EXPECT_TRUE(Player.Tap("txt_registrationSubmit") && Player.WaitFor([&] { return IsAtSea(); }));
    EXPECT_EQ(Player.Game()->Backend().CurrentUser()->PlayerName, "Anna");
}

TEST_F(NameTest, ChangingTheAvatarDoesNotResendARefusedPlayerName) {
    ASSERT_TRUE(Player.SignInAsGuest());
    BackendContext& backend = Player.Game()->Backend();
    Player.Wait(2); // until the client has sent its first avatar
    std::string name = backend.CurrentUser()->PlayerName;
    Refusals.Path = "/user/playerinfo";
    Refusals.Status = 400;
    backend.ChangeName("Ben", {}, {});
    Player.Wait(1);
    Refusals.Status = 0;
    backend.ChangeAvatar("1,2,3", {}, {});
    Player.Wait(1);
    EXPECT_EQ(server::Store(Server.Folder() + "/server.db").Select("SELECT name FROM users")[0].Text(0), name);
}

// The server has done what was requested, but its reply is lost.
struct LostAnswerTest : NameTest {
    void TapAndLoseReply(const char* button) {
        Rest.HoldAnswers(true);
        EXPECT_TRUE(Player.Tap(button));
        Player.Wait(6);
        Rest.HoldAnswers(false);
    }
    void EnterEmail() {
        ASSERT_TRUE(Player.Tap("txt_registrationLoginEmail"));
        Type("ann@sea.example");
    }
};

TEST_F(LostAnswerTest, ANameChangeSucceedsEvenIfTheServersFirstReplyIsLost) {
    ASSERT_TRUE(Player.SignInAsGuest());
    bool isRefused = false;
    Rest.HoldAnswers(true);
    Player.Game()->Backend().ChangeName("Ben", {}, {*Player.Game(), [&] { isRefused = true; }});
    Player.Wait(6);
    Rest.HoldAnswers(false);
    Player.Wait(1);
    EXPECT_FALSE(isRefused);
    EXPECT_EQ(Player.Game()->Backend().CurrentUser()->PlayerName, "Ben");
}

TEST_F(LostAnswerTest, ANameChangeIsUndoneOnClientAndServerIfItsReplyNeverArrives) {
    ASSERT_TRUE(Player.SignInAsGuest());
    Player.Wait(2);
    BackendContext& backend = Player.Game()->Backend();
    std::string before = backend.CurrentUser()->PlayerName;
    int refused = 0;
    Rest.HoldAnswers(true);
    for (const char* name : {"Bne", "Ben"}) {
        backend.ChangeName(name, {}, {*Player.Game(), [&] { ++refused; }});
        Player.Wait(1);
    }
    Refusals.Path = "/user/playerinfo"; // the backend stays unreachable until the client gives up
    Refusals.Status = 503;
    ASSERT_TRUE(Player.WaitFor([&] { return refused == 2; }, 60));
    Rest.HoldAnswers(false);
    Player.Wait(8);
    Refusals.Status = 0;
    Player.Wait(8);
    EXPECT_EQ(backend.CurrentUser()->PlayerName, before);
    EXPECT_EQ(server::Store(Server.Folder() + "/server.db").Select("SELECT name FROM users")[0].Text(0), before);
}

TEST_F(LostAnswerTest, RegisteringAgainSignsInToTheAccountFromTheFirstTry) {
    EnterEmail();
    TapAndLoseReply("txt_emailAccountRegisterButton");
    ASSERT_TRUE(Player.Tap("txt_emailAccountRegisterButton"));
    EXPECT_TRUE(Player.Tap("txt_registrationSubmit") && Player.WaitFor([&] { return IsAtSea(); }));
}

TEST_F(LostAnswerTest, RegisteringWithATakenAddressAsksForItsPassword) {
    server::Store(Server.Folder() + "/server.db")
        .Change("INSERT INTO providers (provider, key, uid, salt, password) "
                "VALUES ('password', 'ben@sea.example', 'ben', 'salt', 'hash')");
    EnterEmail();
    TapAndLoseReply("txt_emailAccountRegisterButton");
    Field().SetText("ben@sea.example");
    ASSERT_TRUE(Player.Tap("txt_emailAccountRegisterButton"));
    EXPECT_TRUE(Player.WaitFor([&] { return Player.FindButton("txt_emailAccountPasswordForgotButton"); }, 5));
    EXPECT_FALSE(CloudAuthHelper::IsSignedIn());
}

TEST_F(LostAnswerTest, AGuestCanLinkAnEmailAddressAgainIfTheFirstReplyWasLost) {
    ASSERT_TRUE(Player.SignInAsGuest());
    Player.Wait(1);
    Player.Tap(Player.Game()->GameMenuContext().HudView().PlayerInfo->Button->GetScreenPosition());
    ASSERT_TRUE(Player.Tap("txt_userAccountLinkButton") && Player.Tap("txt_userAccountLinkEmail"));
    Type("ann@sea.example");
    TapAndLoseReply("txt_continue");
    ASSERT_TRUE(Player.Tap("txt_userAccountLinkErrorButtonOk") && Player.Tap("txt_userAccountLinkEmail"));
    Type("ann@sea.example");
    ASSERT_TRUE(Player.Tap("txt_continue"));
    EXPECT_TRUE(Player.WaitFor([] { return CloudAuthHelper::IsCurrentAccountLinkedToEmail(); }, 5));
}

TEST_F(LostAnswerTest, ACancelledRegistrationDoesNotReplaceTheGuestAccount) {
    Rest.Delay(1);
    EnterEmail();
    ASSERT_TRUE(Player.Tap("txt_emailAccountRegisterButton") && Player.Tap("txt_emailAccountBackButton"));
    ASSERT_TRUE(Player.SignInAsGuest());
    std::string uid = Player.Game()->PlayerUID();
    EXPECT_TRUE(CloudAuthHelper::IsCurrentUserAnonymous());
    Player.StartAgain();
    ASSERT_TRUE(Player.WaitFor([&] { return IsAtSea(); }));
    EXPECT_EQ(Player.Game()->PlayerUID(), uid);
}

TEST_F(LostAnswerTest, TheForgottenPasswordDialogClosesWhenADelayedLoginSucceeds) {
    ASSERT_TRUE(Player.SignInAsGuest());
    CloudAuthHelper::LinkWithEmail({}, "ann@sea.example", "secret", {}, {});
    ASSERT_TRUE(Player.WaitFor([] { return CloudAuthHelper::IsCurrentAccountLinkedToEmail(); }, 5));
    Player.Game()->Logout();
    EnterEmail();
    ASSERT_TRUE(Player.Tap("txt_emailAccountRegisterButton"));
    ASSERT_TRUE(Player.WaitFor([&] { return Player.FindButton("txt_emailAccountLoginButton"); }, 5));
    Type("secret");
    Rest.Delay(1);
    ASSERT_TRUE(Player.Tap("txt_emailAccountLoginButton") && Player.Tap("txt_emailAccountPasswordForgotButton"));
    ASSERT_TRUE(Player.FindButton("txt_continue"));
    ASSERT_TRUE(Player.WaitFor([&] { return IsAtSea(); }));
    EXPECT_FALSE(Player.FindButton("txt_continue")); // this dialog must not outlive the sign-in screens
}

TEST_F(FaultTest, APlayerIsNotShownAsChattingAfterClosingTheChatOnASlowConnection) {
    ASSERT_TRUE(Player.SignInAsGuest());
    Player.Wait(1);
    Sea.Delay(0.5);
    ClientContext& client = Player.Game()->ClientContext();
    auto show = [&](bool isOpen) {
        Player.Game()->GameMenuContext().HudView().ChatWindow->SetVisible(isOpen);
        Player.Wait(2);
    };
    show(true);
    show(false);
    // The server sends this reply before it learns that the chat has opened. The reply arrives while the chat is open.
    client.SendBaitMultiplierRequest(2);
    show(true);
    show(false);
    client.SendClientInfoRequest(client.ClientId());
    Player.Wait(2);
    EXPECT_EQ(client.ClientsManager().Me()->Config.CurrentOccupation, PlayerOccupation::Fishing);

    show(true);
    client.SendBaitMultiplierRequest(1); // the reply says that the player is in the chat
    show(true);
    show(false);
    EXPECT_EQ(client.ClientsManager().Me()->Config.CurrentOccupation, PlayerOccupation::Chat);
    Player.TestScene().Root().ForEachBelow<BoatHudView>([](BoatHudView& boat) {
        if (boat.IsOwn()) EXPECT_TRUE(boat.Object().GetBelow<SpeechBubble>()->Box().IsEmpty());
    });
}

// The connection fails at each stage of a cast. The game must go on, and client and server must agree on what the
// player owns.
struct CastFaultTest : FaultTest {
    Angler Fisher{Player};
    bool IsUnderWay = false; // true while the server has not confirmed a catch or purchase
    PlayerTotals Before;     // what the player owned before that catch or purchase

    void BeginTransaction() {
        Before = PlayerTotals::Kept(Server.Folder());
        IsUnderWay = true;
    }
    enum Fault { Cut, HalfClose, Silence, LostAnswer, ServerCrash, COUNT };
    static constexpr const char* FAULT_NAMES[] = {"the connection is cut", "the server closes the connection",
                                                  "nothing arrives for a minute", "the reply is lost",
                                                  "the server crashes"};
    void Break(Fault fault) {
        if (fault == Cut) Sea.Cut();
        if (fault == HalfClose) Sea.HalfClose();
        if (fault == Silence) {
            Sea.Hold(true);
            Player.Wait(60);
            Sea.Hold(false);
        }
        if (fault == LostAnswer) {
            Sea.HoldAnswers(true);
            Player.Wait(3);
            if (IsUnderWay) Player.WaitFor([&] { return PlayerTotals::Kept(Server.Folder()) != Before; }, 20);
            Sea.Cut();
        }
        if (fault == ServerCrash) {
            Server.End();
            Server.Start();
        }
        EXPECT_TRUE(Player.WaitFor([&] { return !IsAtSea(); }));
        Sea.HoldAnswers(false);
        DeviceInput::EndTouch(1);
    }
    bool Begin() {
        if (!Fisher.Begin()) return false;
        Player.Game()->EntityManager().Events().EntityMessageEvent.Join(Fisher, [this](const EntityMessage& message) {
            auto* collected = message.As<EMHookCollected>();
            if (collected && collected->Boat->IsMaster() && collected->Hook->HookedEntity()) BeginTransaction();
            if (message.As<EMFishCollected>()) IsUnderWay = false;
        });
        return true;
    }
    HookEntity* Hook() { return Fisher.Boat().Hook(); }
    bool Cast() {
        Player.WaitFor([&] { return Hook() && Fisher.Boat().SM().IsIn(BoatStates::Idle); });
        Player.Swipe({200, 340}, {400, 500});
        return Player.WaitFor([&] { return Hook() && Hook()->IsCasted(); }, 5);
    }
    template<class Condition> bool ReelUntil(Condition condition) { // tries again if the fish gets away
        for (int i = 0; i < 20; ++i) {
            int losses = Fisher.Breaks;
            if (!Fisher.WaitForBite()) return false;
            DeviceInput::MoveTouch(1, {270, 250});
            if (Player.WaitFor([&] { return condition() || Fisher.Breaks > losses; }) && condition()) return true;
            DeviceInput::EndTouch(1);
            Player.Wait(0.2);
        }
        return false;
    }
    bool OpenCatchScreen() {
        // If there is already a photo, the catch screen opens only for the largest fish of its kind so far.
        Files::Delete(FileUtil::GetDefaultTexturePath("picture"));
        return Fisher.Land() && Player.WaitFor([&] { return Fisher.FindLabel("txt_fishCaughtButtonSell"); }, 10);
    }
};

TEST_F(CastFaultTest, TheCurrentCastIsCancelledIfTheServerChangesTheBait) {
    ASSERT_TRUE(Player.SignInAsGuest() && Begin() && Fisher.TakeRewards());
    DeviceInput::MoveTouch(1, {500, 600}); // steers away from the middle of the world
    Player.Wait(2);
    DeviceInput::EndTouch(1);
    Sea.Delay(0.3);
    const char* baits[] = {"baitShrimp", "baitWorld0"};
    for (int i = 0; i < (std::getenv("TIDEWAKE_LONG") ? 50 : 6); ++i) {
        ASSERT_TRUE(Player.WaitFor([&] { return Fisher.Boat().CanCast(); }, 10))
            << "The boat cannot cast after " << i << " bait changes";
        Player.Game()->ClientContext().SendBaitEquip(CRC::CRC16(baits[i % 2]));
        Player.Swipe({200, 340}, {400, 500});
        Player.Wait(3);
        EXPECT_TRUE(Fisher.Boat().SM().IsIn(BoatStates::Idle)) << "Bait change " << i << " does not end the cast";
        EXPECT_EQ(Hook()->Bait().Id, baits[i % 2]);
        EXPECT_FALSE(Hook()->IsCasted());
        float way = Player.Game()->GameCamera().GetPosition().X - Fisher.Boat().Position().X;
        EXPECT_LT(std::abs(way), 3) << "The camera is not back at the boat after bait change " << i;
    }
    EXPECT_GT(Fisher.Casts, 0);
    EXPECT_EQ(PlayerTotals::Kept(Server.Folder()).Baits, 20); // casts that never reached the water use no bait
    Sea.Delay(0);
    ASSERT_TRUE(Fisher.Land() && Fisher.TakeRewards());
}

TEST_F(CastFaultTest, ACastRightAfterABaitChangeIsNeverLost) {
    ASSERT_TRUE(Player.SignInAsGuest() && Begin() && Fisher.TakeRewards());
    enum Change { AnotherBait, SameBait, SameBaitWithoutReply };
    for (Change change : {AnotherBait, SameBait, SameBaitWithoutReply}) {
        SCOPED_TRACE(change == AnotherBait ? "The player chose another bait"
                     : change == SameBait  ? "The player chose the same bait"
                                           : "The player chose the same bait, and the reply is late");
        Sea.Delay(0.5);
        Fisher.Tap(*Fisher.Menus().HudView().BaitWidget);
        Player.Wait(0.5);
        if (change == AnotherBait) Fisher.Tap(*Fisher.Menus().GearMenu().GetEquippablePremiumBaitButton());
        Sea.HoldAnswers(change == SameBaitWithoutReply);
        ASSERT_TRUE(Player.Tap("txt_equipGoods"));
        Player.Swipe({200, 340}, {400, 500});
        EXPECT_TRUE(Player.WaitFor([&] { return Hook()->IsInWater(); }, 6));
        Player.Wait(1);
        EXPECT_TRUE(Fisher.Boat().IsLineOut());
        EXPECT_EQ(Hook()->Bait().Id, "baitShrimp");
        Sea.HoldAnswers(false);
        Sea.Delay(0);
        Player.Wait(1);
        Fisher.WaitAtSea([&] { return Fisher.Boat().SM().IsIn(BoatStates::Idle); }, true);
        Player.Wait(1); // the catch screen opens after a moment
        ASSERT_TRUE(Fisher.TakeRewards());
    }
}

TEST_F(CastFaultTest, ACastRightAfterReelingInAnEmptyHookIsNeverLost) {
    ASSERT_TRUE(Player.SignInAsGuest() && Begin() && Fisher.TakeRewards());
    Sea.Delay(0.5);
    for (int empty = 0; empty < 3;) {
        ASSERT_TRUE(Fisher.TakeRewards() && Cast());
        DeviceInput::MoveTouch(1, {270, 250});
        ASSERT_TRUE(Player.WaitFor([&] { return !Fisher.Boat().IsLineOut(); }));
        DeviceInput::EndTouch(1);
        Player.Wait(0.1);
        int casts = Fisher.Casts, catches = Fisher.Catches;
        bool isAtSea = Fisher.IsAtSea();
        Player.Swipe({200, 340}, {400, 500});
        Player.Wait(2);
        bool wasEmpty = Fisher.Catches == catches; // false if a fish has bitten at the last moment
        if (isAtSea) EXPECT_EQ(Fisher.Casts > casts, wasEmpty);
        empty += wasEmpty;
        Fisher.WaitAtSea([&] { return !Fisher.Boat().IsLineOut(); }, true);
    }
}

TEST_F(CastFaultTest, TheOutOfBaitPopupWaitsForTheLastCatchAndOpensOnce) {
    ASSERT_TRUE(Player.SignInAsGuest() && Begin() && Fisher.TakeRewards());
    Fisher.PutOnGoodBait();
    Files::Delete(FileUtil::GetDefaultTexturePath("picture"));
    Sea.Delay(0.5);
    auto isPopupOpen = [&] { return dynamic_cast<OutOfBaitPopup*>(Fisher.Menus().Canvas().Peek()) != nullptr; };
    auto useUpBait = [&] {
        NetworkMessageGoodsInventoryUpdate nothing{.Type = GoodsType::Bait};
        nothing.Inventory = {GoodsItem(GoodsType::Bait, CRC::CRC16("baitShrimp"), 0)};
        Player.Game()->Player().GoodsManager().OnGoodsInventoryUpdate(nothing);
    };
    ASSERT_TRUE(ReelUntil([&] { return IsUnderWay; }));
    DeviceInput::EndTouch(1);
    useUpBait();
    while (!Fisher.FindLabel("txt_fishCaughtButtonSell")) {
        Player.Swipe({200, 340}, {400, 500});
        ASSERT_FALSE(isPopupOpen());
    }
    ASSERT_TRUE(Fisher.TakeRewards());
    Player.Wait(1); // the results of a contest may follow
    ASSERT_TRUE(Fisher.TakeRewards());
    useUpBait(); // the catch may have brought new bait
    Player.Swipe({200, 340}, {400, 500});
    EXPECT_TRUE(isPopupOpen());
    Player.Wait(1.1); // the popup ignores touches at first
    Player.Tap(Vec2{30, 4});
    int casts = Fisher.Casts;
    Player.Swipe({200, 340}, {400, 500});
    EXPECT_TRUE(Player.WaitFor([&] { return Fisher.Casts > casts; }, 5));
    EXPECT_FALSE(isPopupOpen());
    EXPECT_EQ(Hook()->Bait().Id, "baitWorld0");
}

// On a bad connection, the player's actions reach the server late and all at once. The server must not mistake that for
// reeling too fast, and refuse the catch.
TEST_F(CastFaultTest, ABadConnectionCostsNoFish) {
    ASSERT_TRUE(Player.SignInAsGuest() && Begin() && Fisher.TakeRewards());
    Sea.Delay(0.3);
    Server.Others.push_back([&] {
        Sea.Hold(std::fmod(Clock::Seconds(), 4) < 1.5);
        return false;
    });
    for (int i = 0; i < (std::getenv("TIDEWAKE_LONG") ? 100 : 2); ++i)
        ASSERT_TRUE(Fisher.Land() && Fisher.TakeRewards()) << Log.Text();
    EXPECT_FALSE(Log.Has("faster than its reel")) << Log.Text();
}

TEST_F(CastFaultTest, PopupsHeldBackDuringACastOpenAfterTheCatch) {
    ASSERT_TRUE(Player.SignInAsGuest() && Begin() && Fisher.TakeRewards() && Fisher.WaitForBite());
    Sea.Delay(0.5);
    bool cameFirst = true;
    Fisher.Menus().DoWhenReady([&] { cameFirst = IsUnderWay; });
    ASSERT_TRUE(Fisher.Land() && Fisher.TakeRewards());
    Player.Wait(1);
    EXPECT_FALSE(cameFirst);
}

TEST_F(CastFaultTest, BeforeTheServerConfirmsACatchTheBoatCanMoveButNotCastBehindThePhoto) {
    ASSERT_TRUE(Player.SignInAsGuest() && Begin());
    Sea.Delay(0.5);
    do { // a catch that brings a new level would prevent the cast, too
        ASSERT_TRUE(Fisher.TakeRewards());
        Files::Delete(FileUtil::GetDefaultTexturePath("picture"));
        ASSERT_TRUE(ReelUntil([&] { return IsUnderWay; }));
        DeviceInput::EndTouch(1);
        Player.Wait(0.1);
        float x = Fisher.Boat().Position().X;
        DeviceInput::MoveTouch(1, {x > 0 ? 120.f : 420.f, 600});
        Player.Wait(0.3);
        DeviceInput::EndTouch(1);
        EXPECT_GT(std::abs(Fisher.Boat().Position().X - x), 0.5f);
        int casts = Fisher.Casts;
        Player.Swipe({200, 340}, {400, 500});
        ASSERT_TRUE(Player.WaitFor([&] { return Fisher.FindLabel("txt_fishCaughtButtonSell"); }, 5));
        Player.Wait(1);
        EXPECT_EQ(Fisher.Casts, casts);
    } while (Player.Game()->RewardManager().IsHandlingLevelUpRewards());
}

TEST_F(CastFaultTest, ACatchOrPurchaseIsSavedFullyOrNotAtAllIfTheConnectionOrServerFails) {
    struct Stage {
        const char* Name;
        Fault Usual; // a normal run tries only this fault, a long run all of them
        std::function<bool()> Reach;
    };
    auto sell = [&] {
        if (!OpenCatchScreen()) return false;
        Player.Wait(1);
        Player.Tap(Fisher.FindLabel("txt_fishCaughtButtonSell")->GetScreenPosition());
        return Player.WaitFor([&] { return !Fisher.FindLabel("txt_fishCaughtButtonSell"); }, 10) &&
               !Player.Game()->RewardManager().IsIdle();
    };
    auto buy = [&] {
        BeginTransaction();
        Fisher.Menus().Shop().BuyProduct(*Player.Game()->Databases().ProductDB().GetConfig("productBaitSquid"));
        return true;
    };
    auto fights = [&] {
        auto* fish = Hook() ? dynamic_cast<FishEntity*>(Hook()->HookedEntity()) : nullptr;
        return fish && fish->IsFighting;
    };
    const Stage stages[] = {
        {"the catch screen is open", Cut, [&] { return OpenCatchScreen(); }},
        {"the hook flies", HalfClose, [&] { return Cast(); }},
        {"the hook waits in the water", Silence,
         [&] { return Cast() && Player.WaitFor([&] { return Hook() && Hook()->IsInWater(); }, 10); }},
        {"a fish bites", Cut, [&] { return Fisher.WaitForBite(); }},
        {"a fish fights", ServerCrash, [&] { return ReelUntil(fights); }},
        {"the server has yet to confirm a catch", LostAnswer, [&] { return ReelUntil([&] { return IsUnderWay; }); }},
        {"the coins of a sale fly to their counter", HalfClose, sell},
        {"the server has yet to confirm a purchase", LostAnswer, buy},
        {"a purchase is being sent", Cut, buy},
    };

    ASSERT_TRUE(Player.SignInAsGuest());
    Player.End();
    PlayerTotals::Give(Server.Folder(), 100000);
    server::Store(Server.Folder() + "/server.db")
        .Change("UPDATE users SET xp = ?", // level 3, so that the player gets the VIP pass now, not during the test
                {Server.Tables().PlayerLevelDB().GetLevelXPNeeded("adventure", 3)});
    Player.Begin();
    ASSERT_TRUE(GetsBack() && Begin());
    for (int run = 0; run < (std::getenv("TIDEWAKE_LONG") ? COUNT : 1); ++run)
        for (const Stage& stage : stages) {
            auto fault = Fault((stage.Usual + run) % COUNT);
            SCOPED_TRACE(std::string("While ") + stage.Name + ", " + FAULT_NAMES[fault]);
            ASSERT_TRUE(Fisher.TakeRewards());
            IsUnderWay = false;
            ASSERT_TRUE(stage.Reach()) << "Open view: " << Fisher.Menus().Canvas().Peek()->TypeName() << "\n"
                                       << Log.Text();
            bool wasUnderWay = IsUnderWay;
            if (!IsUnderWay) Before = PlayerTotals::Kept(Server.Folder());
            const PlayerTotals before = Before;
            Break(fault);
            ASSERT_TRUE(GetsBack() && Begin()) << Log.Text();

            // At most one catch or purchase was pending. It must be applied completely or not at all.
            PlayerTotals after;
            auto agree = [&] {
                return (after = PlayerTotals::Kept(Server.Folder())) == PlayerTotals::Shown(*Player.Game());
            };
            EXPECT_TRUE(Player.WaitFor(agree, 5))
                << "Stored: " << after << "\nShown:  " << PlayerTotals::Shown(*Player.Game());
            int price = Player.Game()->Databases().ProductDB().GetConfig("productBaitSquid")->Cost.Amount;
            bool isCaught = after.Fish > before.Fish, isBought = after.Coins == before.Coins - price;
            EXPECT_LE(after.Fish, before.Fish + 1);
            EXPECT_EQ(isCaught, after.XP > before.XP);
            if (isBought) EXPECT_EQ(after.Baits, before.Baits + 10);
            if (!isBought)
                EXPECT_EQ(isCaught, after.Coins > before.Coins)
                    << "Coins before: " << before.Coins << ", after: " << after.Coins;
            if (!isBought && !isCaught) EXPECT_TRUE(after.Baits == before.Baits || after.Baits == before.Baits - 1);
            if (fault == LostAnswer && wasUnderWay) EXPECT_TRUE(isCaught || isBought);
        }
    ASSERT_TRUE(Fisher.Land() && Fisher.TakeRewards());
    EXPECT_TRUE(
        Player.WaitFor([&] { return PlayerTotals::Kept(Server.Folder()) == PlayerTotals::Shown(*Player.Game()); }, 20));
}

TEST_F(CastFaultTest, AnAdThatFailsOnALostConnectionStartsNoCooldownAndCanBeWatchedAgain) {
    ASSERT_TRUE(Player.SignInAsGuest() && Begin() && Fisher.TakeRewards());
    auto watch = [&] {
        Fisher.Menus().Shop().BuyProduct(
            *Player.Game()->Databases().ProductDB().GetConfig(ProductDatabase::AdWatchGearOfferID));
    };
    auto isCoolingDown = [&] { return Player.Game()->Player().ShopManager().IsFreeChestCooldownActive(); };
    watch();
    Player.Wait(3);
    Sea.Hold(true);
    ASSERT_TRUE(Player.WaitFor([&] { return Player.FindButton("txt_adShowFailedOK"); }, 12));
    Sea.Hold(false);
    ASSERT_TRUE(Player.Tap("txt_adShowFailedOK"));
    EXPECT_FALSE(isCoolingDown());
    watch();
    ASSERT_TRUE(Player.Tap("txt_adClose"));
    EXPECT_TRUE(isCoolingDown());
}

}
}
