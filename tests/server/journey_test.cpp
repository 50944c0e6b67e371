// From sign-in to a room and back, against the real server.

#include "backend/ranking_api.h"
#include "common/game_version.h"
#include "common/hashing.h"
#include "common/text_format.h"
#include "engine/clock.h"
#include "engine/device/secure_storage.h"
#include "engine/json.h"
#include "model/wire_enums.h"
#include "server/store.h"
#include "tests/headless_client/headless_client.h"
#include "tests/server/faulty_proxy.h"
#include "tests/server/server_process.h"

namespace tidewake::server {
namespace {

// The server's own address. Clients connect to OwnAddress(), where a FaultyProxy forwards their data to the server.
std::string ServerAddress() { return "127.251" + OwnAddress().substr(OwnAddress().find('.', 4)); }

struct JourneyTest : testing::Test {
    std::string _ends; // the DisconnectReason of each connection that has ended
    std::string CalledAddress = OwnAddress();
    int Port = 8080;
    std::string ClientAddress; // as a proxy reports it
    std::string PageOrigin;    // the site of the web page that sends the request
    LogCapture Log;
    ServerProcess Server{ServerAddress()};
    FaultyProxy Rest{OwnAddress(), ServerAddress(), 8080}, Sea{OwnAddress(), ServerAddress(), 8090};
    Scene TestScene;

    JourneyTest() { // gives everybody the pass, so that they may chat
        static_assert(int(GoodsType::License) == 12 && int(LicenseID::AdventureVIP) == 1);
        Store(Server.Folder() + "/server.db")
            .Change("CREATE TRIGGER pass AFTER INSERT ON users BEGIN "
                    "INSERT INTO goods (uid, type, id, amount) VALUES (new.uid, 12, 1, 1); END");
    }

    struct Guest {
        HeadlessClient* Player;
        std::vector<std::string> Notes;
        bool Noted(const std::string& text) const { return std::find(Notes.begin(), Notes.end(), text) != Notes.end(); }
    };
    std::unique_ptr<Guest> Arrive(const std::string& name) {
        auto guest = std::make_unique<Guest>();
        guest->Player = &NewChild<HeadlessClient>(TestScene.Root())
                             .Setup(OwnAddress(), name,
                                    [notes = &guest->Notes](const std::string& line) { notes->push_back(line); });
        EXPECT_TRUE(WaitFor([&] { return guest->Player->IsInRoom(); }))
            << testing::PrintToString(guest->Notes) << Log.Text();
        return guest;
    }
    template<class Condition> bool WaitFor(Condition condition, double seconds = 10) {
        for (double end = Clock::Seconds() + seconds; Clock::Seconds() < end && !condition();) {
            TestScene.RunFrame(1 / 100.0);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return condition();
    }

    // Sends a request, with a "Basic" authorization if there is a uid.
    HttpResponse Ask(const std::string& method, const std::string& path, const std::string& body = "",
                     const std::string& uid = "", const std::string& token = "") {
        HttpRequest request(method, "http://" + CalledAddress + ":" + std::to_string(Port) + path);
        if (!uid.empty()) request.AddHeader("Authorization", "Basic " + Hashing::Base64(uid + ":" + token));
        if (!ClientAddress.empty())
            request.AddHeader("X-Forwarded-For", "10.0.0.1, " + ClientAddress); // as a proxy does
        if (!PageOrigin.empty()) request.AddHeader("Origin", PageOrigin);       // as a browser does
        if (!body.empty()) request.SetBody(body);
        request.Send();
        while (!request.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return request.Response();
    }
    std::pair<std::string, std::string> SessionOf(const HttpResponse& response) {
        LocalCloudAuth::SignedIn answer;
        FromJson(response.Body.value_or(""), answer);
        return {answer.Session.Uid, answer.Session.Token};
    }
    HttpResponse LogInWith(const std::string& version, const std::string& path = "/auth/guest",
                           const std::string& credential = "{}") {
        auto [uid, token] = SessionOf(Ask("POST", path, credential));
        LocalCloudAuth::IdentityToken identity;
        FromJson(*Ask("POST", "/auth/token", "{}", uid, token).Body, identity);
        return Ask("POST", "/user/login",
                   R"({"User":{"Version":")" + version + R"("},"CloudAuthToken":")" + identity.Token + "\"}");
    }
    std::pair<std::string, std::string> LogIn(const std::string& path = "/auth/guest",
                                              const std::string& credential = "{}") {
        return SessionOf(LogInWith(GameVersion::GetGameVersion(), path, credential));
    }
    std::string Mail() const { // the mail in the outbox
        std::string mail;
        for (auto& file : std::filesystem::directory_iterator(Server.Folder() + "/outbox")) {
            EXPECT_EQ(int(file.status().permissions()), 0600); // no other user may read the link to a new password
            mail = *Files::Read(file.path());
        }
        return mail;
    }
};

TEST_F(JourneyTest, GuestsCanReturnToARoomAfterAServerCrash) {
    std::string own = "CloudAccount-" + OwnAddress();
    SecureStorage::Set(own, "of who plays on this computer");
    auto first = Arrive("Ada"), second = Arrive("Bo");
    EXPECT_EQ(SecureStorage::Get(own), "of who plays on this computer");
    EXPECT_EQ(first->Notes,
              (std::vector<std::string>{"signed in", "logged in", "named Ada", "in gameStageAdventure1"}));
    second->Player->Say("Ahoy, Ada!"); // messages of new players arrive a little later
    EXPECT_TRUE(WaitFor([&] { return first->Noted("heard: Ahoy, Ada!"); }));
    EXPECT_FALSE(second->Noted("heard: Ahoy, Ada!"));

    Server.End(SIGKILL);
    EXPECT_TRUE(WaitFor([&] { return !first->Player->IsInRoom() && !second->Player->IsInRoom(); }));
    WaitFor([] { return false; }, 0.3);
    for (auto* guest : {first.get(), second.get()})
        EXPECT_EQ(std::count_if(guest->Notes.begin(), guest->Notes.end(),
                                [](auto& note) { return note.starts_with("disconnected"); }),
                  1);

    // Sessions survive the crash: the same login leads back into a room.
    Server.Start();
    first->Player->Enter();
    EXPECT_TRUE(WaitFor([&] { return first->Player->IsInRoom(); })) << testing::PrintToString(first->Notes);
    EXPECT_EQ(Server.End(SIGTERM), 0);
}

TEST_F(JourneyTest, TheServerExitsInsteadOfReplyingIfItsDatabaseIsMoved) {
    std::string database = Server.Folder() + "/server.db";
    std::filesystem::rename(database, database + ".moved");
    EXPECT_NE(Ask("POST", "/auth/guest", "{}").Status, 200);
    EXPECT_EQ(Server.End(SIGTERM), 2);
    EXPECT_NE(Server.Log().find("has been moved or deleted"), std::string::npos);
}

TEST_F(JourneyTest, PlayersWithEqualScoresHaveDifferentRanksOnALeaderboard) {
    auto [uid, token] = LogIn();
    Store kept(Server.Folder() + "/server.db");
    auto score = [&](const std::string& player, int points) {
        kept.Change("INSERT INTO scores (board, uid, score) VALUES ('week', ?, ?) "
                    "ON CONFLICT DO UPDATE SET score = excluded.score",
                    {player, points});
    };
    auto places = [&](const std::string& whose) {
        RankEntries board;
        EXPECT_TRUE(
            FromJson(Ask("GET", "/ranking/leaderboards/week/" + whose, "", uid, token).Body.value_or(""), board));
        std::string text;
        for (auto& entry : board.Entries) text += std::to_string(entry.Position) + entry.Uid + " ";
        return text + "of " + std::to_string(board.NbTotalEntries);
    };
    for (auto [player, points] : {std::pair{"cat", 5}, {"ann", 5}, {"dan", 1}, {"ben", 5}}) score(player, points);
    EXPECT_EQ(places(uid), "1ann 2ben 3cat 4dan of 4");
    EXPECT_EQ(places("search/dan,cat,eve,dan"), "3cat 4dan of 4");
    score("dan", 9);
    EXPECT_EQ(places("search/cat,dan"), "1dan 4cat of 4");

    // On a long leaderboard, the player's own entry follows the first fifty.
    for (int i = 0; i < 60; ++i) score("rival" + std::to_string(i), 20 + i % 2);
    score(uid, 5);
    std::string all = places(uid), own = " 6" + std::string(uid < "ann"   ? "2"
                                                            : uid < "ben" ? "3"
                                                            : uid < "cat" ? "4"
                                                                          : "5");
    EXPECT_TRUE(all.ends_with(own + uid + " of 65")) << "Places: " << all;
    EXPECT_EQ(std::ranges::count(all, ' '), 50 + 1 + 1);
}

TEST_F(JourneyTest, PlayersCanOnlyUseTheirOwnAccounts) {
    auto [uid, token] = LogIn();
    auto [other, otherToken] = LogIn();
    EXPECT_EQ(uid.size(), 8u);
    EXPECT_EQ(ToLower(uid), uid);
    EXPECT_EQ(Ask("GET", "/user/ping", "", uid, token).Status, 200);
    EXPECT_EQ(Ask("GET", "/user/ping", "", uid, otherToken).Status, 401);
    EXPECT_EQ(Ask("PUT", "/user/playerinfo/" + other, R"({"PlayerName":"Mine"})", uid, token).Status, 401);
    EXPECT_EQ(Ask("POST", "/user/login", R"({"CloudAuthToken":"x.99999999999.abc"})").Status, 401);
    for (auto [name, status] : {std::pair{"Юля & 7", 200},
                                {"  Ann  ", 200},
                                {"", 400},
                                {"a name that is far too long", 400},
                                {"a\\u0007b", 400},
                                {"Ann\\u2060", 400},
                                {"\\u00AD", 400}})
        EXPECT_EQ(
            Ask("PUT", "/user/playerinfo/" + uid, std::string(R"({"PlayerName":")") + name + "\"}", uid, token).Status,
            status)
            << "Player name: " << name;
    // A client's claims about its experience and tags are ignored.
    auto updated = Ask("PUT", "/user/userinfo/" + uid,
                       R"({"XP":99999,"Tags":"tester","PlayerName":"Root","DeviceToken":"\u001Bd","Platform":")" +
                           std::string(299, 'x') + "é…\"}",
                       uid, token);
    EXPECT_NE(updated.Body->find(R"("PlayerName":"Ann")"), std::string::npos);
    EXPECT_NE(updated.Body->find(R"("XP":0,"Tags":"")"), std::string::npos);
    // The control character in front of the "d" has been removed.
    EXPECT_NE(updated.Body->find(R"("DeviceToken":"d")"), std::string::npos);

    for (std::string request :
         {"PUT /user/userinfo/", "GET /user/friends/", "POST /user/friends/", "GET /user/friends/*/",
          "PUT /user/friends/*/", "DELETE /user/friends/*/", "GET /mailbox/inbox/", "PUT /mailbox/inbox/*/welcome-",
          "DELETE /mailbox/inbox/*/welcome-"}) {
        size_t space = request.find(' '), star = request.find('*');
        std::string path = star == std::string::npos ? request + other : request.replace(star, 1, other) + uid;
        EXPECT_EQ(Ask(request.substr(0, space), path.substr(space + 1), R"({"Uid":")" + uid + "\"}", uid, token).Status,
                  401)
            << "A player can use another account: " << path;
    }
    auto [guest, signIn] = SessionOf(Ask("POST", "/auth/guest", "{}"));
    EXPECT_EQ(Ask("GET", "/user/ping", "", guest, signIn).Status, 401); // this session is only valid for signing in
    EXPECT_EQ(*Ask("POST", "/auth/token", "{}", uid, token).Body, R"({"Error":"InvalidUserToken"})");

    auto befriend = [&](const std::string& whom) {
        return Ask("POST", "/user/friends/" + uid, R"({"Uid":")" + whom + "\"}", uid, token).Status;
    };
    EXPECT_EQ(befriend("nobody"), 404);
    EXPECT_EQ(befriend(uid), 404);
    EXPECT_EQ(befriend(other), 201);
    EXPECT_EQ(befriend(other), 201);
    auto theirs = Ask("GET", "/user/friends/" + other, "", other, otherToken);
    EXPECT_NE(theirs.Body->find("Ann"), std::string::npos);
    EXPECT_EQ(JsonDocument(*theirs.Body).Error(), ""); // valid JSON, whatever text the player has sent
    EXPECT_EQ(theirs.Body->find("\"DeviceToken\":\"d\""), std::string::npos);
    EXPECT_EQ(Ask("DELETE", "/user/friends/" + other + "/" + uid, "", other, otherToken).Status, 200);
    EXPECT_EQ(Ask("GET", "/user/friends/" + uid, "", uid, token).Status, 404);

    // Large requests are accepted for feedback only, and not without limit.
    std::string picture = R"({"TextureData":")" + std::string(100'000, 'x') + "\"}";
    EXPECT_EQ(Ask("POST", "/vrask/feedback", picture, uid, token).Status, 200);
    for (auto& file : std::filesystem::directory_iterator(Server.Folder() + "/feedback"))
        EXPECT_EQ(file.file_size(), 75'000u);
    for (int i = 0; i < 29; ++i) {
        auto [pupil, pupilsToken] = LogIn();
        EXPECT_EQ(Ask("POST", "/vrask/feedback", "{}", pupil, pupilsToken).Status, 200);
    }
    EXPECT_EQ(Ask("POST", "/vrask/feedback", "{}", uid, token).Status, 429);
    EXPECT_NE(Ask("POST", "/vrask/feedback", picture, uid, otherToken).Status, 200);
    EXPECT_NE(Ask("POST", "/user/friends/" + uid, picture, uid, token).Status / 100, 2);

    auto search = "/user/users/search/" + uid + ",'%20OR%201=1--," + other;
    EXPECT_EQ(Ask("GET", search, "", uid, token).Status, 200);
    EXPECT_EQ(Ask("GET", "/static/../server.db").Status, 404);
}

TEST_F(JourneyTest, TheServerRejectsOlderAndNewerClientVersions) {
    auto [uid, token] = LogIn();
    for (auto [version, status] : {std::pair{"0.9.0", 426}, {"99.0.0", 406}}) {
        Ask("PUT", "/user/userinfo/" + uid, std::string(R"({"Version":")") + version + "\"}", uid, token);
        EXPECT_EQ(Ask("POST", "/token/connect/latest", "", uid, token).Status, status) << "Client version: " << version;
    }
}

TEST_F(JourneyTest, ResettingThePasswordSignsOutEverybodyWhoUsedTheOldOne) {
    auto post = [&](const char* path, const char* password) {
        return Ask("POST", path,
                   std::string(R"({"Provider":"password","Email":"Ann@sea.example ","Password":")") + password + "\"}");
    };
    EXPECT_EQ(*post("/auth/create", "short").Body, R"({"Error":"WeakPassword"})");
    auto [uid, token] = SessionOf(post("/auth/create", "secret"));
    ASSERT_FALSE(uid.empty());
    EXPECT_EQ(*post("/auth/create", "secret").Body, R"({"Error":"EmailAlreadyInUse"})");
    EXPECT_EQ(*post("/auth/signin", "wrong!").Body, R"({"Error":"WrongPassword"})");
    EXPECT_EQ(SessionOf(post("/auth/signin", "secret")).first, uid);
    const char* again = R"({"Provider":"password","Email":"ann@sea.example","Password":"secret"})";
    EXPECT_EQ(Ask("POST", "/auth/reauthenticate", again, uid, token).Status, 200);

    LocalCloudAuth::IdentityToken identity;
    FromJson(*Ask("POST", "/auth/token", "{}", uid, token).Body, identity);
    std::string thief =
        R"({"User":{"Version":")" + GameVersion::GetGameVersion() + R"("},"CloudAuthToken":")" + identity.Token + "\"}";
    EXPECT_EQ(Ask("POST", "/user/login", thief).Status, 200);

    EXPECT_EQ(Ask("POST", "/auth/reset", R"({"Email":"ann@sea.example"})").Status, 200);
    std::string mail = Mail(), page = mail.substr(mail.find("/auth/password/"));
    page.resize(page.find('\n'));
    EXPECT_EQ(Ask("GET", page, "").Status, 200);
    // Web pages are refused even if they seem to come from the server itself: a stranger's domain can lead to its
    // address.
    PageOrigin = "http://" + CalledAddress + ":8080";
    EXPECT_EQ(Ask("POST", "/auth/guest", "{}").Status, 403);
    EXPECT_EQ(Ask("POST", page, "password=new+s%26cret").Status, 200);
    PageOrigin = "";
    EXPECT_EQ(Ask("GET", page, "").Status, 404);                  // the page says at once that the link was used
    EXPECT_EQ(Ask("POST", page, "password=another").Status, 404); // each link works only once
    EXPECT_EQ(*Ask("POST", "/auth/token", "{}", uid, token).Body, R"({"Error":"InvalidUserToken"})");
    EXPECT_EQ(Ask("POST", "/user/login", thief).Status, 401);
    std::tie(uid, token) = SessionOf(post("/auth/signin", "new s&cret"));
    EXPECT_EQ(Ask("POST", "/auth/signout", "{}", uid, token).Status, 200);
    EXPECT_EQ(*Ask("POST", "/auth/token", "{}", uid, token).Body, R"({"Error":"InvalidUserToken"})");
    std::string database =
        *Files::Read(Server.Folder() + "/server.db") + Files::Read(Server.Folder() + "/server.db-wal").value_or("");
    EXPECT_EQ(database.find("new s&cret") + 1 + database.find(token) + 1, 0u);
}

// On a slow connection, clients repeat a request before the reply has arrived, or after it got lost.
TEST_F(JourneyTest, ARepeatedRequestToLinkAnEmailAddressStillSucceeds) {
    using Session = std::pair<std::string, std::string>;
    // When players link an email, the client generates a new password for each attempt.
    auto credential = [password = 100'000](const char* name) mutable {
        return std::string(R"({"Provider":"password","Email":")") + name + R"(@sea.example","Password":")" +
               std::to_string(++password) + "\"}";
    };
    Session ann = SessionOf(Ask("POST", "/auth/guest", "{}")), thief = SessionOf(Ask("POST", "/auth/guest", "{}"));
    auto link = [&](const Session& who, const char* name) {
        return Ask("POST", "/auth/link", credential(name), who.first, who.second);
    };
    std::vector<std::unique_ptr<HttpRequest>> atOnce;
    for (int i = 0; i < 2; ++i) {
        auto& request =
            *atOnce.emplace_back(std::make_unique<HttpRequest>("POST", "http://" + CalledAddress + ":8080/auth/link"));
        request.AddHeader("Authorization", "Basic " + Hashing::Base64(ann.first + ":" + ann.second));
        request.SetBody(credential("ann"));
        request.Send();
    }
    for (auto& request : atOnce) {
        while (!request->IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        EXPECT_EQ(SessionOf(request->Response()).first, ann.first);
    }
    EXPECT_EQ(SessionOf(link(ann, "ann")).first, ann.first);
    EXPECT_EQ(*link(ann, "bo").Body, R"({"Error":"ProviderAlreadyLinked"})");
    EXPECT_EQ(*link(thief, "ann").Body, R"({"Error":"EmailAlreadyInUse"})");
}

// The proxy of a shared server may still be running after that server has ended. It would send that server's players to
// the private one.
TEST(HomeTest, APrivateServerRejectsRequestsForwardedByAProxy) {
    ServerProcess home(OwnAddress(), {"--public", ""});
    HttpRequest request("POST", "http://" + OwnAddress() + ":8080/auth/guest");
    request.AddHeader("X-Forwarded-For", "6.6.6.6");
    request.SetBody("{}");
    request.Send();
    while (!request.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(request.Response().Status, 503);
}

TEST_F(JourneyTest, AFloodOfRequestsFromAnotherAddressDoesNotBlockAPlayersSignIn) {
    auto credential = [](const std::string& name, const std::string& password) {
        return R"({"Provider":"password","Email":")" + name + R"(@sea.example","Password":")" + password + "\"}";
    };
    const std::string tooMany = R"({"Error":"TooManyRequests"})";
    ClientAddress = "1.1.1.1";
    auto ann = SessionOf(Ask("POST", "/auth/create", credential("ann", "secret"))).first;
    ClientAddress = "6.6.6.6";
    for (int i = 0; i < 10; ++i)
        EXPECT_EQ(*Ask("POST", "/auth/signin", credential("ann", "guess!")).Body, R"({"Error":"WrongPassword"})");
    EXPECT_EQ(*Ask("POST", "/auth/signin", credential("ann", "secret")).Body, tooMany);

    // A flood of new accounts, whose passwords take long to hash. The requests are held back first, so that they arrive
    // at the same time, however slowly a busy machine sends them.
    std::vector<std::unique_ptr<HttpRequest>> flood;
    Rest.Hold(true);
    for (int i = 0; i < 60; ++i) {
        auto& request =
            *flood.emplace_back(std::make_unique<HttpRequest>("POST", "http://" + CalledAddress + ":8080/auth/create"));
        request.AddHeader("X-Forwarded-For", ClientAddress);
        request.SetBody(credential("stranger" + std::to_string(i), "secret"));
        request.Send();
    }
    WaitFor([] { return false; }, 1);
    Rest.Hold(false);
    ClientAddress = "1.1.1.1";
    EXPECT_EQ(SessionOf(Ask("POST", "/auth/signin", credential("ann", "secret"))).first, ann);
    int refused = 0;
    for (auto& request : flood) {
        while (!request->IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        refused += request->Response().Body == tooMany;
    }
    EXPECT_GT(refused, 0); // the faster the machine, the fewer are refused
    EXPECT_LT(refused, 41);
}

TEST_F(JourneyTest, ARunningServerKeepsServingTheGameDataThatItStartedWith) {
    Server.End(SIGTERM);
    std::string built = Files::GameDataFolder(), own = Server.Folder() + "/gamedata";
    std::filesystem::copy(built, own);
    setenv("TIDEWAKE_GAMEDATA", own.c_str(), 1);
    Server.Start();
    setenv("TIDEWAKE_GAMEDATA", built.c_str(), 1);
    Files::Write(own + "/Database.bytes", "newer");
    EXPECT_EQ(Ask("GET", "/static/Database.bytes").Body, Files::Read(built + "/Database.bytes"));
}

TEST_F(JourneyTest, LinksFromAServerBehindAProxyUseThePublicAddress) {
    Server.End(SIGTERM);
    CalledAddress = ServerAddress();
    setenv("TIDEWAKE_WEB", "https://sea.example", 1);
    ServerProcess hidden(CalledAddress, {"--port", "8091", "--public", "wss://sea.example/"});
    unsetenv("TIDEWAKE_WEB");
    auto [uid, token] = LogIn();
    SecureTokenServerResponse secure;
    FromJson(*Ask("POST", "/token/connect/latest", "", uid, token).Body, secure);
    EXPECT_EQ(secure.Parse().URL, "wss://sea.example/");
    Ask("POST", "/auth/create", R"({"Provider":"password","Email":"ann@sea.example","Password":"secret"})");
    EXPECT_EQ(Ask("POST", "/auth/reset", R"({"Email":"ann@sea.example"})").Status, 200);
    EXPECT_NE(Mail().find("\n" + BackendManager::BaseURL("sea.example", "auth/password/")), std::string::npos)
        << Mail();
    EXPECT_EQ(LogInWith("0.9.0").Body, "https://sea.example/get"); // where to get the update
    Port = 8091;
    std::string page = *Ask("GET", "/addfriend/ann;rm").Body; // a link that somebody opens in a browser
    EXPECT_NE(page.find(" ./play https://sea.example/addfriend/ann\n"), page.npos) << page;
}

TEST_F(JourneyTest, StrangersCannotImpersonateAPlayerInTheFriendSearch) {
    const std::string secret = "a long text that only Ann's phone knows",
                      alias = Hashing::Sha256Hex(secret).substr(0, 16);
    auto [ann, annsToken] = LogIn("/auth/signin", R"({"Provider":"playgames","AuthCode":")" + secret + "\"}");
    auto [thief, thiefsToken] = LogIn();
    auto find = [&] { return *Ask("GET", "/user/alias/search/" + alias, "", thief, thiefsToken).Body; };
    EXPECT_EQ(Ask("POST", "/user/alias", alias, thief, thiefsToken).Status, 200);
    EXPECT_EQ(find(), R"({"Users":[]})");
    EXPECT_EQ(Ask("POST", "/user/alias", alias, ann, annsToken).Status, 200);
    EXPECT_EQ(Ask("POST", "/user/alias", alias, thief, thiefsToken).Status, 200);
    EXPECT_NE(find().find(ann), std::string::npos);

    auto befriend = [&](const std::pair<std::string, std::string>& who, const std::string& whom) {
        return Ask("POST", "/user/friends/" + who.first, R"({"Uid":")" + whom + "\"}", who.first, who.second).Status;
    };
    int taken = 0;
    std::string last;
    for (int i = 0; i < 30; ++i) {
        ClientAddress = i < 8 ? "6.6.6.6" : ""; // the first eight guests come from the same address
        auto stranger = LogIn();
        taken += befriend(stranger, ann) == 201;
        last = stranger.first;
        if (i == 7) EXPECT_EQ(taken, 5);
    }
    EXPECT_EQ(taken, 20);
    EXPECT_EQ(befriend({ann, annsToken}, last), 201); // there is still space for friends she adds

    ClientAddress = "7.7.7.7"; // a school's address, where everybody adds everybody
    std::vector<std::pair<std::string, std::string>> children;
    for (int i = 0; i < 12; ++i) {
        auto child = LogIn();
        for (auto& other : children)
            EXPECT_TRUE(befriend(child, other.first) == 201 || befriend(other, child.first) == 201);
        children.push_back(child);
    }
    auto teacher = LogIn();                                                          // whose code all children type in
    Ask("GET", "/user/friends/" + teacher.first, "", teacher.first, teacher.second); // as clients do when they start
    for (auto& child : children) EXPECT_EQ(befriend(child, teacher.first), 201);
    for (int i = 0; i < 6; ++i) befriend(LogIn(), children[0].first);
    EXPECT_EQ(befriend(children[0], ann), 403); // the client then shows "Ask this player to add you."
    EXPECT_EQ(befriend({ann, annsToken}, children[0].first), 201);
}

TEST_F(JourneyTest, AConnectTokenWorksOnlyOnce) {
    auto listener = Arrive("Ear");
    auto [uid, token] = LogIn();
    std::string connect = *Ask("POST", "/token/connect/latest", "", uid, token).Body;
    SecureTokenServerResponse secure;
    FromJson(connect, secure);

    auto join = [&](SecureTokenServerResponse with, uint64_t as) {
        auto& socket = NewChild<WebSocketClient>(TestScene.Root());
        socket.Setup(with,
                     [&](const std::string&, DisconnectReason reason) { _ends += std::to_string(int(reason)) + " "; });
        socket.MessageReceivedEvent.Join(socket, [&](const NetworkMessage& message) {
            if (auto* end = message.As<NetworkMessageClientDisconnect>()) socket.Disconnect(end->Reason);
        });
        NetworkMessageClientRegister hello;
        hello.ClientId = as;
        socket.Send(hello);
        return &socket;
    };
    auto forged = secure;
    forged.Data.replace(forged.Data.find(uid), 8, "somebody");
    join(forged, secure.Parse().ClientID);
    EXPECT_TRUE(WaitFor([&] { return _ends == "3 "; })) << "Disconnect reasons: " << _ends; // 3 is InvalidToken
    auto* speaker = join(secure, secure.Parse().ClientID);
    EXPECT_TRUE(WaitFor([&] { return speaker->IsConnected(); }));
    NetworkMessageChatMessage chat;
    chat.Message = "I am somebody else";
    chat.SenderClientID = listener->Player->ClientId(); // somebody else's id
    uint64_t heardFrom = 0;
    listener->Player->Connection()->MessageReceivedEvent.Join(*listener->Player, [&](const NetworkMessage& message) {
        if (auto* heard = message.As<NetworkMessageChatMessage>()) heardFrom = heard->SenderClientID;
    });
    EXPECT_TRUE(WaitFor([&] {
        speaker->Send(chat);
        return heardFrom;
    }));
    EXPECT_EQ(heardFrom, secure.Parse().ClientID);
    join(secure, secure.Parse().ClientID); // with a used token
    EXPECT_TRUE(WaitFor([&] { return _ends == "3 3 "; })) << "Disconnect reasons: " << _ends;
}

TEST_F(JourneyTest, ClientsRecoverFromSlowAndLostConnections) {
    auto first = Arrive("Ada"), second = Arrive("Bo");
    // With the widest view, the client receives all positions of fish: 6 KB/s.
    first->Player->Connection()->Send(NetworkMessageClientCameraInfo{.ViewWidth = 255});
    Sea.Narrow(3000); // bytes per second
    WaitFor([] { return false; }, 12);
    second->Player->Say("Ahoy!");
    EXPECT_TRUE(WaitFor([&] { return first->Noted("heard: Ahoy!"); })) << "Old positions delay everything else";
    Sea.Narrow(0);
    Sea.Delay(0.3);
    for (int i = 0; i < 2; ++i) second->Player->Say(std::to_string(i));
    EXPECT_TRUE(WaitFor([&] { return first->Noted("heard: 1"); }));
    EXPECT_EQ(*(first->Notes.end() - 2), "heard: 0");

    Sea.Delay(0);
    Sea.HalfClose();
    EXPECT_TRUE(WaitFor([&] { return !first->Player->IsInRoom() && !second->Player->IsInRoom(); }));
    first->Player->Enter();
    second->Player->Enter();
    EXPECT_TRUE(WaitFor([&] { return first->Player->IsInRoom() && second->Player->IsInRoom(); }));
    Sea.Cut();
    EXPECT_TRUE(WaitFor([&] { return !first->Player->IsInRoom() && !second->Player->IsInRoom(); }));
    first->Player->Enter();
    EXPECT_TRUE(WaitFor([&] { return first->Player->IsInRoom(); })) << testing::PrintToString(first->Notes);
}
}
}
