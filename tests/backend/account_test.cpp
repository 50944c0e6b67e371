#include "tests/backend/backend_fixture.h"

#include "backend/token_manager.h"
#include "backend/user_manager.h"

namespace tidewake {
namespace {

struct AccountTest : BackendTest {
    UserManager& Users = NewChild<UserManager>(Context).Setup(Context, UserAPI(*Context.Manager), Context);

    std::string LogIn() {
        Users.DoLogin("identity",
                      {Context,
                       [this](const std::shared_ptr<User>& user, auto& session) {
                           Context.Current = user;
                           Context.Note("in:" + user->Uid + session->Token);
                       }},
                      Context.Noting<>("out"));
        return TakeNotes();
    }
};

TEST_F(AccountTest, LoginRunsItsCallbackBeforeTheLoginEvent) {
    AnswerWith(200, R"({"Session":{"Uid":"u1","Token":"t1"},"User":{"Uid":"u1","Tags":"tester"},"New":[1]})");
    Context.Events().UserLoggedInEvent.Join(Context, [this](auto& user, auto&) {
        Context.Note(user == Context.Current && user->HasTag("Tester") ? "event" : "early");
    });
    EXPECT_EQ(LogIn(), "in:u1t1 event ");
    EXPECT_EQ(TakeRequests(), "POST /user/login\n");
    EXPECT_EQ(LastAuthorization(), "");
    UserAPI::LoginRequest body;
    ASSERT_TRUE(FromJson(LastBody(), body));
    EXPECT_FALSE(body.Session);
    EXPECT_EQ(body.User.Uid + body.User.DeviceToken + body.CloudAuthToken, "pushidentity");

    LogIn(); // the second login sends the session of the first
    ASSERT_TRUE(FromJson(LastBody(), body));
    EXPECT_EQ(body.Session->Token, "t1");

    // A new push token is sent only once, even if the player has logged in twice and the device reports it twice.
    TakeRequests();
    Context.PushEvent.Raise("new token");
    Context.PushEvent.Raise("new token");
    EXPECT_TRUE(Until([&] { return LastBody().find("new token") != std::string::npos; }));
    EXPECT_FALSE(Until([] { return false; }, 0.1));
    EXPECT_EQ(TakeRequests(), "PUT /user/userinfo/u1\n");
    EXPECT_EQ(LastAuthorization(), "Basic dTE6dDE=");
}

TEST_F(AccountTest, LoginFailsIfTheServerRefusesItOrSendsAnInvalidReply) {
    const struct {
        int Status;
        const char *Body, *Notes;
    } table[] = {
        {401, "banned", "error:user401 out "},
        {500, "", "error:user500 out "},
        {200, "", "error:user200 out "},
        {200, "[]", "error:user200 out "},
        {200, R"({"User":{"Uid":"u1"}})", "error:user200 out "}, // no session
        {403, "https://store.example/game", "update:https://store.example/game "},
        {403, "file:///bin/sh", "update: "},
    };
    for (auto& [status, body, notes] : table) {
        AnswerWith(status, body);
        EXPECT_EQ(LogIn(), notes) << "Reply: " << status << " " << body;
    }
}

TEST_F(AccountTest, UpdatingPlayerInfoRaisesItsEventBeforeTheCallback) {
    AnswerWith(200, R"({"Session":{"Uid":"u1","Token":"t1"},"User":{"Uid":"u1"}})");
    LogIn();
    Context.Events().UserPlayerInfoChangedEvent.Join(Context,
                                                     [this](auto& user) { Context.Note("event:" + user->PlayerName); });
    Context.Current->PlayerName = "Ann";
    AnswerWith(200, R"({"Uid":"u1","PlayerName":"Ann B"})");
    Users.UpdatePlayerInfo(*Context.Current, Context.Noting<const std::shared_ptr<User>&>("done"),
                           Context.Noting<>("failed"));
    EXPECT_EQ(TakeNotes(), "event:Ann B done ");
    EXPECT_EQ(LastBody(), R"({"PlayerName":"Ann","PlayerAvatar":""})");
    AnswerWith(503);
    Users.UpdatePlayerInfo(*Context.Current, {}, Context.Noting<>("failed"));
    EXPECT_EQ(TakeNotes(), "error:user503 failed ");
}

TEST_F(AccountTest, GeneratedPasswordsHaveTenDigits) {
    std::string one = UserManager::GeneratePassword();
    EXPECT_EQ(one.size(), 10u);
    EXPECT_EQ(one.find_first_not_of("0123456789"), one.npos);
    EXPECT_NE(one, UserManager::GeneratePassword());
}

struct TokenTest : BackendTest {
    TokenManager& Tokens =
        NewChild<TokenManager>(Context).Setup(Context, TokenAPI(*Context.Manager), std::make_shared<Session>(Login));
};

TEST_F(TokenTest, ReconnectingReturnsThePlayerToTheirMostRecentRoom) {
    Tokens.ReconnectToLastRoom({});
    EXPECT_EQ(TakeNotes(), "fatal:txt_backendTokenFatalError,token_NoLastRoom ");
    AnswerWith(200, R"({"Hash":"h","Data":"{\"RoomID\":\"r/1\",\"ClientID\":18446744073709551615}"})");
    Tokens.GetConnectionTokenForLatestPlayed({Context, [this](const SecureTokenServerResponse& token) {
                                                  Context.Note(std::to_string(token.Parse().ClientID));
                                                  Tokens.ReconnectToLastRoom(
                                                      Context.Noting<const SecureTokenServerResponse&>("again"));
                                              }});
    EXPECT_EQ(TakeNotes(), "18446744073709551615 ");
    EXPECT_EQ(TakeNotes(), "again ");
    EXPECT_EQ(TakeRequests(), "POST /token/connect/latest\nPOST /token/connect/room/r%2F1\n");
}

TEST_F(TokenTest, RejectsAnUnencryptedWebSocketUrlFromARemoteServer) {
    const char* table[][3] = {
        {"play.example", "wss://sea.example/", "joined "},
        {"play.example", "ws://192.168.1.20/relay/0?turn=on", "fatal:txt_backendTokenFatalError,token_NotEncrypted "},
        {"192.168.1.5", "ws://192.168.1.5:8090/", "joined "},
    };
    for (auto& [server, url, notes] : table) {
        AnswerWith(200, SecureTokenServerResponse{TokenServerResponse{.URL = url}.ToString(), "h"}.ToString());
        Context.Manager->Setup(OwnAddress());
        Tokens.GetConnectionTokenForLatestPlayed(Context.Noting<const SecureTokenServerResponse&>("joined"));
        Context.Manager->Setup(server); // as if the reply came from "server" instead of OwnAddress()
        EXPECT_EQ(TakeNotes(), notes) << url;
    }
}

TEST_F(TokenTest, AnyFailedTokenRequestIsAFatalErrorAndShowsItsReason) {
    const std::pair<int, const char*> table[] = {
        {401, "error:token401 "}, // the game's Error() treats 401 as fatal, too, and shows an alert with the reason
        {404, "fatal:txt_backendTokenNotFound,token_NotFound "},
        {406, "fatal:txt_backendTokenOlderVersion,token_NotAcceptable "},
        {426, "fatal:txt_backendTokenNewerVersion,token_UpgradeRequired "},
        {500, "fatal:txt_backendTokenFatalError,token_InternalServerError "},
        {599, "fatal:txt_backendTokenFatalError,token_599 "},
    };
    for (auto& [status, notes] : table) {
        AnswerWith(status);
        Tokens.GetConnectionTokenForGameStage("stage1", {});
        EXPECT_EQ(TakeNotes(), notes);
    }
    TakeRequests();
    Tokens.GetConnectionTokenForRoom("..", {}); // an invalid id, as a link may contain: nothing is sent
    EXPECT_EQ(TakeNotes(), "fatal:txt_backendTokenNotFound,token_NotFound ");
    EXPECT_EQ(TakeRequests(), "");
}

TEST_F(TokenTest, SearchingForPlayersSkipsInvalidIds) {
    auto found = [this](auto& ids, auto& players) {
        Context.Note(std::to_string(ids.size()) + "," + std::to_string(players.size()));
    };
    Tokens.SearchPlayers({}, {Context, found});
    EXPECT_EQ(std::exchange(Context.Notes, ""), "0,0 ");
    AnswerWith(200, R"({"Players":[{"UID":"a","RoomID":"r","UpdateTime":"2021-03-04T05:06:07.5Z"}]})");
    Tokens.SearchPlayers({"a", "", "b?c"}, {Context, found});
    EXPECT_EQ(TakeNotes(), "3,1 ");
    EXPECT_EQ(TakeRequests(), "GET /token/search/players/a,b%3Fc\n");
}
}
}
