// Joining rooms: which room players get into, who has to wait, and invitations. Also tests limits on the
// requests of strangers.

#include "backend/push_api.h"
#include "backend/token_api.h"
#include "common/game_version.h"
#include "common/hashing.h"
#include "engine/device/files.h"
#include "engine/log.h"
#include "gamedata/signing_key.h"
#include "server/connect_tokens.h"
#include "server/game/game_server.h"
#include "tests/in_process_server.h"
#include "tests/server/sea_test.h"

#include <gtest/gtest.h>

namespace tidewake::server {
namespace {

struct Guest : AcceptedSocket {
    DisconnectReason Refused = DisconnectReason::None;
    bool IsIn = false;

    void SendBinary(std::vector<uint8_t> frame) override {
        ByteReader reader(frame);
        auto type = NetworkMessageType(reader.ReadByte());
        IsIn |= type == NetworkMessageType::GameInit;
        if (type == NetworkMessageType::ClientDisconnect)
            Refused = DisconnectReason(ReadTable<wire::MessageClientDisconnect>(reader).reason());
    }
    void Close(uint16_t, std::string) override { OnEnd = nullptr; }
    void SetAccount(const std::string&) override {}
};

struct EntryTest : testing::Test {
    const std::string Stage = GameStageDatabase::AdventureFirstGameStageID;
    Store Kept{":memory:"};
    GameDatabases Tables;
    ServerRules Rules;
    ServerLoop Loop;
    class DiskSync DiskSync{Loop, Kept, ":memory:"};
    std::unique_ptr<GameServer> Server;
    std::vector<std::shared_ptr<Guest>> Guests;

    void Open(int simulatedPlayers, bool teaches = true) {
        Clock::Hold();
        const std::string& folder = Files::GameDataFolder();
        ASSERT_TRUE(SigningKey::Load(folder) && Rules.Load(folder) && Tables.Load(folder));
        Server =
            std::make_unique<GameServer>(Loop, DiskSync, ServerData{Kept, Tables, Rules, teaches}, simulatedPlayers);
    }
    ~EntryTest() override { Clock::SetRate(1); }

    SecureTokenServerResponse TokenOf(const std::string& uid, const std::string& wish) {
        auto place = Server->AssignRoom(uid, wish);
        return IssueToken(Kept, {.RoomID = place.Room, .UID = uid}, place.Stage);
    }
    SecureTokenServerResponse TokenOf(const std::string& uid) { return TokenOf(uid, Stage); }
    Guest& Enter(const SecureTokenServerResponse& token) {
        auto guest = Guests.emplace_back(std::make_shared<Guest>());
        Server->Accept(guest);
        guest->OnText(token.ToString());
        ByteWriter frame;
        WriteTable(frame, [&](auto& b) { return wire::CreateMessageClientRegister(b, token.Parse().ClientID); });
        frame.WriteByte(255);
        guest->OnBinary(frame.Take());
        while (Loop.RunReady()) {
        }
        return *guest;
    }
    void Pass(double seconds, double step) {
        for (double left = seconds; left > 0; left -= step) {
            Clock::Turn(step);
            while (Loop.RunReady()) {
            }
        }
    }
};

TEST_F(EntryTest, ATokenReservesAPlaceInARoom) {
    Open(3, false);
    int places = Tables.GameStageDB().Find(Stage)->MaxPlayerCount - 3;
    std::vector<SecureTokenServerResponse> tokens;
    for (int i = 0; i < 3 * places; ++i)
        for (int again = 0; again < 3; ++again) { // even with three tokens, a player reserves only one place
            auto token = TokenOf("player" + std::to_string(i));
            if (again == 2) tokens.push_back(token);
            Clock::Turn(0.5); // the next players ask for tokens before the earlier ones have joined a room
        }
    EXPECT_TRUE(Server->PlayersByStage().empty()); // a token alone opens no room
    for (auto& token : tokens) EXPECT_TRUE(Enter(token).IsIn);
    EXPECT_EQ(Server->PlayersByStage()[0].second, 3 * places);
    EXPECT_EQ(Kept.Select("SELECT COUNT(*) FROM mates")[0].Number(0), 3 * 3); // no simulated player is in two rooms
    Pass(0.2, 0.1);

    // The room is full for strangers, but simulated players make way for friends, and players who were there can
    // return.
    std::string room = tokens[0].Parse().RoomID;
    EXPECT_NE(TokenOf("stranger", room).Parse().RoomID, room);
    for (int i = 0; i < 4; ++i) {
        std::string uid = "friend" + std::to_string(i);
        Kept.Change("INSERT INTO friends (uid, friend) VALUES (?, 'player0')", {uid});
        auto token = TokenOf(uid, i % 2 ? room : "player0");
        EXPECT_EQ(token.Parse().RoomID == room, i < 3);
        EXPECT_TRUE(Enter(token).IsIn);
    }
    EXPECT_EQ(Server->PlayersByStage()[0].second, 3 * places + 4);
    EXPECT_EQ(TokenOf("player0", "").Parse().RoomID, room);

    // When a token expires, its place is free again.
    auto late = TokenOf("late");
    for (int i = 1; i < places; ++i) TokenOf("lazy" + std::to_string(i));
    EXPECT_NE(TokenOf("next").Parse().RoomID, late.Parse().RoomID);
    Clock::Turn(62);
    EXPECT_EQ(Enter(late).Refused, DisconnectReason::TokenExpired);
    EXPECT_EQ(Enter(tokens[0]).Refused, DisconnectReason::InvalidToken); // this token was used before
}

TEST_F(EntryTest, FriendsReturnToTheSameRoomAfterAServerRestart) {
    const std::string fifth = "gameStageAdventure5";
    std::vector<std::unique_ptr<GameServer>> ended; // kept alive, because the server loop still has their timers
    for (bool isLate : {false, true}) {
        Open(0, false);
        int level = Tables.GameStageDB().Find(fifth)->LevelRequired;
        Kept.Change("INSERT OR IGNORE INTO users (uid, first_login, last_login, xp) VALUES ('ann', '', '', ?), "
                    "('ben', '', '', 0)",
                    {Tables.PlayerLevelDB().GetLevelXPNeeded(GameModeDatabase::AdventureGameModeID, level)});
        Kept.Change("INSERT OR IGNORE INTO friends (uid, friend) VALUES ('ann', 'ben'), ('ben', 'ann')");
        ASSERT_TRUE(Enter(TokenOf("ann", fifth)).IsIn);
        auto together = TokenOf("ben", "ann").Parse().RoomID;
        ASSERT_TRUE(Enter(TokenOf("ben", "ann")).IsIn);
        if (isLate) { // everybody left long ago, so their last room is forgotten
            for (auto& guest : Guests)
                if (guest->OnEnd) guest->OnEnd();
            Pass(400, 1);
        }
        ended.push_back(std::move(Server));
        Open(0, false);
        // After losing the connection, clients ask for the same room again.
        for (const char* uid : {"ben", "ann"})
            EXPECT_EQ(TokenOf(uid, together).Parse().RoomID == together, !isLate) << "Player: " << uid;
        ended.push_back(std::move(Server));
    }
}

TEST_F(EntryTest, FriendsWhoJoinEachOtherAtTheSameTimeGetTheSameRoom) {
    Open(0, false);
    const std::string second = "gameStageAdventure2";
    const_cast<GameStageConfig*>(Tables.GameStageDB().Find(second))->AlwaysUnlocked = true;
    Kept.Change("INSERT INTO friends (uid, friend) VALUES ('ann', 'ben'), ('ann', 'cat'), ('ben', 'ann')");
    for (bool isInvited : {false, true}) { // invited players send a player's id instead of a room's
        ASSERT_TRUE(Enter(TokenOf("ann", Stage)).IsIn && Enter(TokenOf("ben", second)).IsIn);
        Pass(0.2, 0.1);
        std::string anns = Server->PlaceOf("ann")->Room, bens = Server->PlaceOf("ben")->Room;
        auto way = TokenOf("ann", isInvited ? "ben" : bens);
        EXPECT_EQ(way.Parse().RoomID, bens);
        EXPECT_EQ(TokenOf("ben", isInvited ? "ann" : anns).Parse().RoomID, bens);
        Guests[Guests.size() - 2]->OnEnd();
        Pass(2, 0.1);
        auto place = Server->PlaceOf("ann"); // where she is going, though she isn't there yet
        EXPECT_TRUE(place && place->Room == bens);
        EXPECT_TRUE(Enter(way).IsIn);
    }

    // Ben asks for a room on another stage. Then Ann asks to join Cat in the room that Ben is about to leave, and must
    // not be sent after Ben. As Ben never arrives on the other stage, the server must not report any room for him in
    // the end.
    ASSERT_TRUE(Enter(TokenOf("ben", Stage)).IsIn && Enter(TokenOf("cat", Stage)).IsIn);
    Pass(0.2, 0.1);
    std::string cats = Server->PlaceOf("cat")->Room;
    TokenOf("ben", second);
    EXPECT_EQ(TokenOf("ann", cats).Parse().RoomID, cats);
    Guests[Guests.size() - 2]->OnEnd();
    Pass(11, 0.1);
    EXPECT_FALSE(Server->PlaceOf("ben"));
}

TEST_F(EntryTest, ARealPlayerCanEnterASmallRoomDespiteItsSimulatedPlayers) {
    Open(3, false);
    const_cast<GameStageConfig*>(Tables.GameStageDB().Find(Stage))->MaxPlayerCount = 2;
    EXPECT_TRUE(Enter(TokenOf("ann")).IsIn);
}

TEST_F(EntryTest, AnyRequestToJoinLeadsToAStageThatThePlayerMayEnter) {
    Open(0);
    auto& stages = Tables.GameStageDB();
    const std::string second = "gameStageAdventure2", fifth = "gameStageAdventure5", sixth = "gameStageAdventure6";
    int level = stages.Find(sixth)->LevelRequired - 1;
    Kept.Change("INSERT INTO users (uid, first_login, last_login, xp) VALUES ('ann', '', '', ?)",
                {Tables.PlayerLevelDB().GetLevelXPNeeded(GameModeDatabase::AdventureGameModeID, level)});
    const struct {
        std::string Last, Wish, Stage;
    } ways[] = {
        {"", "", GameStageDatabase::TutorialGameStageID},
        {second, "", second},
        {sixth, "", fifth}, // the sixth stage was open to her before an update
        {"gone", "", fifth},
        {second, fifth, fifth},
        {second, sixth, second},
        {second, "a room that has closed", second},
    };
    for (auto& way : ways) {
        Kept.Change("UPDATE users SET last_stage = ?", {way.Last});
        EXPECT_EQ(Server->AssignRoom("ann", way.Wish).Stage, way.Stage)
            << "Last stage: \"" << way.Last << "\", requested: \"" << way.Wish << "\"";
    }
}

TEST_F(EntryTest, PlayersCannotFollowFriendsToStagesThatAreOutOfSeasonOrClosedToThem) {
    Open(0, false);
    const std::string bay = "gameStageAdventure2";
    auto& stage = const_cast<GameStageConfig&>(*Tables.GameStageDB().Find(bay));
    stage.AlwaysUnlocked = true;
    stage.GameModeID = "tutorial";
    const_cast<GameModeConfig&>(*Tables.GameModeDB().Find("tutorial")).RequireTag = "tester";
    for (const char* uid : {"ann", "ben"})
        Kept.Change("INSERT INTO users (uid, first_login, last_login, tags) VALUES (?1, '', '', 'a,' || ?1)", {uid});
    Kept.Change("INSERT INTO friends (uid, friend) VALUES ('ben', 'ann')");
    Backend backend(Kept, Tables, Rules, *Server, "", 0, "");
    Router router(Kept);
    AddStages(router, backend);

    auto isOpen = [&](const std::string& uid, const std::string& wish) {
        std::string list = router.Answer({"GET", "/vrask/gamestages/active/" + uid, "", "", ""}).Body;
        bool isListed = list.find(bay) != list.npos;
        bool isOpen = Server->AssignRoom(uid, wish).Stage == bay;
        EXPECT_EQ(isListed, isOpen) << "The list of stages and the assigned room disagree for " << uid
                                    << ", who requested \"" << wish << "\"";
        return isOpen;
    };
    EXPECT_FALSE(isOpen("ann", bay));
    Kept.Change("UPDATE users SET tags = 'a,tester' WHERE uid = 'ann'");
    EXPECT_TRUE(isOpen("ann", bay));
    ASSERT_TRUE(Enter(TokenOf("ann", bay)).IsIn);
    EXPECT_FALSE(isOpen("ben", "ann"));
    Kept.Change("UPDATE users SET tags = 'tester'");
    EXPECT_TRUE(isOpen("ben", "ann"));

    stage.TimeStart = TimeUtil::Format(DateTime::UtcNow().AddSeconds(60));
    EXPECT_FALSE(isOpen("ben", "ann"));
    Clock::Turn(61);
    EXPECT_TRUE(isOpen("ben", "ann"));
    stage.TimeEnd = TimeUtil::Format(DateTime::UtcNow().AddSeconds(60));
    EXPECT_TRUE(isOpen("ann", ""));
    Clock::Turn(61);
    // The stage has closed again, even to the player who was there last.
    EXPECT_FALSE(isOpen("ann", ""));
}

TEST_F(EntryTest, APlayerCanReportOthersOnlyALimitedNumberOfTimesADay) {
    Open(0);
    Kept.Change("INSERT INTO users (uid, first_login, last_login) VALUES ('ann', '', ''), ('ben', '', '')");
    Backend backend(Kept, Tables, Rules, *Server, "", 0, "");
    Router router(Kept);
    AddReports(router, backend);
    auto report = [&](const std::string& who, const std::string& whom) {
        ServerRequest request{"GET", "/vrask/report/" + whom + "/0"};
        request.Authorization = "Basic " + Hashing::Base64(who + ":" + router.NewSession(who, "game"));
        request.Caller = "7.7.7.7";
        return router.Answer(request).Status;
    };
    for (int i = 0; i < 200; ++i) report("ann", "ben");
    EXPECT_EQ(report("ann", "ben"), 429);
    EXPECT_EQ(report("ben", "ann"), 200);
    // The limit on reports is reset after less than a day, because a school class may begin earlier the next day.
    Clock::Turn(21 * 3600);
    EXPECT_EQ(report("ann", "ben"), 200);
}

TEST_F(EntryTest, PlayersEitherJoinCompletelyOrAreRefusedIfTheDiskIsFull) {
    Open(0);
    LogCapture log;
    ASSERT_TRUE(Enter(TokenOf("ann")).IsIn);
    std::vector<SecureTokenServerResponse> tokens;
    for (int i = 0; i < 100; ++i) tokens.push_back(TokenOf("player" + std::to_string(i)));
    Kept.Change("PRAGMA max_page_count = 1"); // SQLite allows at least the current size, so the database can't grow, as
                                              // on a full disk
    int refused = 0;
    for (auto& token : tokens) {
        Guest& guest = Enter(token);
        EXPECT_NE(guest.IsIn, guest.Refused == DisconnectReason::ServerError);
        refused += !guest.IsIn;
    }
    EXPECT_GT(refused, 0);
    Pass(2, 0.1);
    EXPECT_EQ(Server->PlayersByStage()[0].second, 101 - refused);
}

TEST_F(EntryTest, TheServerSurvivesADiskThatRefusesWrites) {
    Open(3);
    LogCapture log;
    ASSERT_TRUE(Enter(TokenOf("ann")).IsIn);
    Kept.Change("PRAGMA query_only = 1");
    const uint8_t nothing[] = {255};
    // The rooms restart as soon as the server has to write to the database.
    for (int i = 0; i < 60 && !log.Has("Restarting all rooms"); ++i) {
        Guests[0]->OnBinary(nothing);
        Pass(10, 0.1);
    }
    EXPECT_TRUE(log.Has("Restarting all rooms"));
    Kept.Change("PRAGMA query_only = 0");
    EXPECT_TRUE(Enter(TokenOf("ann")).IsIn);
}

TEST_F(EntryTest, AnOverloadedServerAdmitsNoAdditionalPlayers) {
    Open(0);
    for (int i = 0; i < 60; ++i) ASSERT_TRUE(Enter(TokenOf("player" + std::to_string(i))).IsIn);
    Pass(10, 1 / 60.0);
    EXPECT_FALSE(Server->IsTooBusyFor("newcomer"));
    Pass(1, 1); // a single late tick is no overload
    EXPECT_FALSE(Server->IsTooBusyFor("newcomer"));
    Pass(5, 0.25);
    EXPECT_TRUE(Server->IsTooBusyFor("newcomer"));
    Guests[7]->OnEnd();
    Pass(20, 0.25);
    EXPECT_FALSE(Server->IsTooBusyFor("player7")); // left a moment ago, and may return
    EXPECT_FALSE(Server->IsTooBusyFor("player8")); // is in a room, and may change rooms
    Pass(20, 1 / 60.0);
    EXPECT_FALSE(Server->IsTooBusyFor("newcomer"));
}

TEST_F(EntryTest, OneIpAddressCanCreateAThousandAccountsADayAndThenOneEveryFiveMinutes) {
    Open(0);
    Backend backend(Kept, Tables, Rules, *Server, "", 0, "");
    Router router(Kept);
    AddSignIn(router, backend);
    auto makes = [&](const std::string& caller, int most) {
        int made = 0;
        while (made < most &&
               router.Answer({"POST", "/auth/guest", "{}", "", "", caller}).Body.find("Token") != std::string::npos)
            ++made;
        return made;
    };
    EXPECT_EQ(makes("2.2.2.2", 1100), 1001);
    Clock::Turn(301);
    EXPECT_EQ(makes("2.2.2.2", 10), 1);
    EXPECT_EQ(makes("3.3.3.3", 1), 1);
    EXPECT_EQ(makes("127.0.0.1", 1100), 1100); // no limit for this machine itself
    Clock::Turn(86401);
    EXPECT_EQ(makes("2.2.2.2", 1), 1);
}

// A request stays in the server's queue until its answer is destroyed. The test keeps all answers, to fill the queue.
TEST_F(EntryTest, ManyRegistrationsFromOneIpAddressDoNotBlockOtherPlayers) {
    Open(0);
    Backend backend(Kept, Tables, Rules, *Server, "", 0, "");
    Router router(Kept);
    AddSignIn(router, backend);
    std::vector<ServerAnswer> answers;
    auto waits = [&](int caller) {
        std::string credential = R"({"Provider":"password","Email":"ann@sea.example","Password":"secret"})";
        answers.push_back(router.Answer({"POST", "/auth/create", credential, "", "", std::to_string(caller)}));
        return bool(answers.back().Work);
    };
    int busy = 0;
    for (int i = 0; i < 90; ++i) busy += waits(i % 3);
    EXPECT_EQ(busy, 30);
    EXPECT_TRUE(waits(3));
}

TEST_F(EntryTest, DeletingAGuestWhileItLinksAnEmailCausesNoServerError) {
    Open(0);
    Backend backend(Kept, Tables, Rules, *Server, "", 0, "");
    Router router(Kept);
    AddSignIn(router, backend);
    Kept.Change("INSERT INTO accounts (uid) VALUES ('ann')");
    std::string login = "Basic " + Hashing::Base64("ann:" + router.NewSession("ann", "auth")),
                credential = R"({"Provider":"password","Email":"ann@sea.example","Password":"secret"})";
    ServerAnswer answer = router.Answer({"POST", "/auth/link", credential, login, "", ""});
    ASSERT_TRUE(answer.Work);
    Clock::Turn(86401);
    ForgetGuests(Kept, 0);
    EXPECT_EQ(answer.Then().Status, 200);
}

// The operator sends the mails by hand, about once a week. So links to choose a new password stay valid for two weeks.
TEST_F(EntryTest, StrangersCannotBlockAPlayersPasswordReset) {
    Open(0);
    LogCapture log;
    const std::string folder = Files::DataFolder() + "/mails", outbox = folder + "/outbox";
    Backend backend(Kept, Tables, Rules, *Server, folder, 0, "");
    Router router(Kept);
    AddSignIn(router, backend);
    auto ask = [&](const std::string& caller, const std::string& player) {
        Kept.Change(
            "INSERT OR IGNORE INTO providers (provider, key, uid) VALUES ('password', ?1 || '@sea.example', ?1)",
            {player});
        std::string email = R"({"Email":")" + player + "@sea.example\"}";
        return router.Answer({"POST", "/auth/reset", email, "", "", caller}).Status;
    };
    auto mails = [&] {
        std::vector<std::string> paths;
        for (auto& file : std::filesystem::directory_iterator(outbox)) paths.push_back(file.path());
        return paths;
    };
    auto choose = [&](const std::string& mail) {
        std::string page = mail.substr(mail.find("/auth/password/"));
        page.resize(page.find('\n'));
        ServerAnswer answer = router.Answer({"POST", page, "password=secret", "", "", "1.1.1.1"});
        if (answer.Work) answer.Work();
        return (answer.Then ? answer.Then() : answer).Status;
    };
    for (int i = 0; i < 5; ++i) EXPECT_EQ(ask("6.6.6.6", "ann"), 200);
    EXPECT_EQ(ask("1.1.1.1", "ann"), 200); // Ann's mails are already on the way
    EXPECT_EQ(mails().size(), 3u);
    for (int i = 0; i < 100; ++i) ask("6.6.6.6", "stranger" + std::to_string(i));
    EXPECT_EQ(ask("6.6.6.6", "ben"), 400);
    EXPECT_EQ(mails().size(), 30u);
    EXPECT_EQ(ask("1.1.1.1", "ben"), 200);

    Clock::Turn(13 * 86400);
    std::vector<std::string> anns;
    for (auto& path : mails())
        if (std::string mail = *Files::Read(path); mail.starts_with("To: ann@")) anns.push_back(mail);
    EXPECT_EQ(choose(anns.at(0)), 200);
    for (auto& mail : anns) EXPECT_EQ(choose(mail), 404);
    EXPECT_EQ(mails().size(), 28u); // Ann's mails have been deleted
    Clock::Turn(2 * 86400);
    EXPECT_EQ(ask("1.1.1.1", "ann"), 200);
    EXPECT_EQ(mails().size(), 1u); // the expired mails have been deleted

    // A thief whose sign-in began before the password was changed is refused, and the thief's attempts no longer lock
    // Ann out.
    Kept.Change("INSERT INTO accounts (uid) VALUES ('ann')");
    auto begin = [&](const char* caller) {
        const char* ann = R"({"Provider":"password","Email":"ann@sea.example","Password":"secret"})";
        ServerAnswer answer = router.Answer({"POST", "/auth/signin", ann, "", "", caller});
        if (answer.Work) answer.Work();
        return [answer] { return (answer.Then ? answer.Then() : answer).Status; };
    };
    std::vector<std::function<int()>> thief;
    for (int i = 0; i < 10; ++i) thief.push_back(begin("6.6.6.6"));
    Enter(TokenOf("ann")); // the thief is also in a room, and about to change rooms
    auto token = TokenOf("ann");
    EXPECT_EQ(choose(*Files::Read(mails().at(0))), 200);
    for (auto& end : thief) EXPECT_EQ(end(), 400);
    EXPECT_EQ(Server->PlayersByStage().at(0).second, 0);
    EXPECT_EQ(Enter(token).Refused, DisconnectReason::InvalidToken);
    EXPECT_EQ(begin("1.1.1.1")(), 200);
    auto late = begin("1.1.1.1");
    Kept.Change("DELETE FROM providers"); // as the host may do by hand
    EXPECT_EQ(late(), 500);

    for (int i = 0; i < 3; ++i) ask("1.1.1.1", "ann");
    EXPECT_EQ(mails().size(), 3u);
    Kept.Change("UPDATE resets SET expires = 2 * expires"); // as if the clock had been wrong
    ask("1.1.1.1", "ann");
    EXPECT_EQ(mails().size(), 4u);

    std::filesystem::remove_all(outbox);
    ASSERT_TRUE(Files::Write(outbox, "in the way")); // no mail can be written, as on a full disk
    for (int i = 0; i < 5; ++i) EXPECT_EQ(ask("1.1.1.1", "ben"), 400);
}

struct InvitationTest : EntryTest {
    std::unique_ptr<Backend> RestBackend;
    Router RestRouter{Kept};

    InvitationTest() {
        Open(0, false);
        RestBackend = std::make_unique<Backend>(Kept, Tables, Rules, *Server, "", 0, "");
        for (auto add : {AddFriends, AddInvitations, AddTokens}) add(RestRouter, *RestBackend);
        // Each player is in a room, and the token of their device is the same as their id.
        for (const char* uid : {"ann", "ben", "cat", "dan", "eve"}) {
            Kept.Change("INSERT INTO users (uid, first_login, last_login, version, device_token) "
                        "VALUES (?1, '', '', ?2, ?1)",
                        {uid, GameVersion::GetGameVersion()});
            EXPECT_TRUE(Enter(TokenOf(uid)).IsIn);
        }
        Pass(0.2, 0.1);
    }
    ServerAnswer Answer(const std::string& uid, const char* method, const std::string& path, const std::string& body) {
        std::string login = "Basic " + Hashing::Base64(uid + ":" + RestRouter.NewSession(uid, "game"));
        return RestRouter.Answer({method, path, body, login, ""});
    }
    int Ask(const std::string& uid, const char* method, const std::string& path, const std::string& body = "") {
        return Answer(uid, method, path, body).Status;
    }
    int Add(const std::string& uid, const std::string& whom) {
        return Ask(uid, "POST", "/user/friends/" + uid, R"({"Uid":")" + whom + "\"}");
    }
    int Invite(const std::string& uid, const std::string& whom) { return Ask(uid, "GET", "/vrask/invite/" + whom); }
    std::string InvitationsFor(const std::string& uid) { // returns whose invitations this player's device fetches
        PushMessages messages;
        FromJson(RestRouter.Answer({"POST", "/push/take/" + uid, "", "", ""}).Body, messages);
        std::string hosts;
        for (const PushMessage& message : messages.Messages) hosts += message.Data[0].Value + " ";
        return hosts;
    }
};

TEST_F(InvitationTest, InvitationsFromTheSameStrangerReachAPlayerOnlyOnceADay) {
    const struct {
        std::string Stranger;
        const char *Method, *Path, *Body;
    } choices[] = {
        {"ben", "POST", "/user/friends/ann", R"({"Uid":"ben"})"},
        {"cat", "POST", "/token/connect/room/cat", ""},
        {"dan", "GET", "/vrask/invite/dan", ""},
    };
    for (auto& [stranger, method, path, body] : choices) {
        Add(stranger, "ann");
        for (int day = 0; day < 2; ++day) {
            EXPECT_EQ(Invite(stranger, "ann"), 200);
            EXPECT_EQ(InvitationsFor("ann"), stranger + " ");
            Clock::Turn(23 * 3600);
            EXPECT_EQ(Invite(stranger, "ann"), 429); // otherwise the stranger's client would say that it was sent
            EXPECT_EQ(InvitationsFor("ann"), "");
            if (!day) Clock::Turn(3601);
        }
        EXPECT_EQ(Ask("ann", method, path, body) / 100, 2);
        EXPECT_EQ(Invite(stranger, "ann"), 200);
        EXPECT_EQ(InvitationsFor("ann"), stranger + " ");
        Clock::Turn(61);
    }

    // When the game starts, it may join the sender of an earlier invitation without asking the player. The player has
    // not accepted this sender, so the limit of one invitation a day remains.
    Add("eve", "ann");
    Invite("eve", "ann");
    EXPECT_EQ(InvitationsFor("ann"), "eve ");
    Pass(0.2, 0.1); // disconnects everybody, as they have sent nothing for days
    EXPECT_TRUE(Enter(TokenOf("eve")).IsIn);
    EXPECT_EQ(Ask("ann", "POST", "/token/connect/room/eve"), 200);
    EXPECT_EQ(Invite("eve", "ann"), 429);
}

// Each invitation is looked up among the earlier ones. A million of them would stop all rooms for a moment.
TEST_F(InvitationTest, RepeatedInvitationsDoNotPileUpInTheDatabase) {
    Add("ann", "ben");
    for (int i = 0; i < 100; ++i) {
        Invite("ben", "ann");
        EXPECT_EQ(InvitationsFor("ann"), "ben ");
        Clock::Turn(20);
    }
    EXPECT_LT(Kept.Select("SELECT COUNT(*) FROM push_messages")[0].Number(0), 10);
}

// Clients that learn that a player has left ask at once where the player is now.
TEST_F(InvitationTest, SearchingForAPlayerWhoHasJustDisconnectedReturnsNoRoom) {
    auto roomOfAnn = [&] {
        SearchPlayersResponse found;
        FromJson(Answer("ben", "GET", "/token/search/players/ann", "").Body, found);
        return found.Players.at(0).RoomID;
    };
    EXPECT_NE(roomOfAnn(), "");
    Guests[0]->OnEnd();
    EXPECT_EQ(roomOfAnn(), "");
}

TEST_F(InvitationTest, OnlyThePlayerWhoRemovedAFriendCanAddThemAgain) {
    Add("ben", "ann");
    Invite("ben", "ann");
    EXPECT_EQ(Ask("ann", "DELETE", "/user/friends/ann/ben"), 200);
    EXPECT_EQ(InvitationsFor("ann"), "");
    EXPECT_EQ(Add("ben", "ann"), 403);
    EXPECT_EQ(Invite("ben", "ann"), 404);
    EXPECT_EQ(Add("ann", "ben"), 201);
    EXPECT_EQ(Ask("ben", "DELETE", "/user/friends/ben/ann"), 200);
    EXPECT_EQ(Add("ann", "ben"), 403);
    EXPECT_EQ(Add("ben", "ann"), 201);

    // Each removes the other. The second request arrives when they are no longer friends.
    EXPECT_EQ(Ask("ann", "DELETE", "/user/friends/ann/ben"), 200);
    EXPECT_EQ(Ask("ben", "DELETE", "/user/friends/ben/ann"), 200);
    EXPECT_EQ(Add("ben", "ann"), 403);
    EXPECT_EQ(Add("ann", "ben"), 201);
}

// Each pair of accounts leaves a row for either of them, so thousands of guests could otherwise fill the disk.
TEST_F(InvitationTest, TheServerRemembersOnlyALimitedNumberOfRemovedFriendsPerPlayer) {
    for (int i = 0; i < 250; ++i) {
        std::string guest = "guest" + std::to_string(i);
        Kept.Change("INSERT INTO users (uid, first_login, last_login) VALUES (?, '', '')", {guest});
        EXPECT_EQ(Add("ann", guest), 201);
        EXPECT_EQ(Ask("ann", "DELETE", "/user/friends/ann/" + guest), 200);
    }
    EXPECT_EQ(Kept.Select("SELECT COUNT(*) FROM removed_friends")[0].Number(0), 200);
    EXPECT_EQ(Add("guest249", "ann"), 403); // the latest one is never forgotten
}

// Otherwise, new guests at a school's address could cover a player's screen with invitations all day.
TEST_F(InvitationTest, GuestsAtThePlayersAddressCanAddThePlayerOnlyALimitedNumberOfTimesADay) {
    Ask("ann", "GET", "/user/friends/ann"); // as clients do when they start
    int added = 0;
    for (int i = 0; i < 50; ++i) {
        std::string guest = "guest" + std::to_string(i);
        Kept.Change("INSERT INTO users (uid, first_login, last_login) VALUES (?, '', '')", {guest});
        added += Add(guest, "ann") == 201;
        Ask(guest, "DELETE", "/user/friends/" + guest + "/ann");
    }
    EXPECT_EQ(added, 30);
    EXPECT_EQ(Add("ann", "ben"), 201);
    EXPECT_EQ(Add("guest49", "ann"), 201); // once the player adds somebody, others can add the player again
}

TEST_F(InvitationTest, EachInvitationIsDeliveredOnceAndOnlyWhileItsSenderIsOnline) {
    // Status 404 makes the client register its device again.
    EXPECT_EQ(RestRouter.Answer({"POST", "/push/take/other", "", "", ""}).Status, 404);
    for (const char* uid : {"ben", "cat", "dan", "eve"}) {
        Add("ann", uid);
        for (int i = 0; i < 2; ++i) EXPECT_EQ(Invite(uid, "ann"), 200); // the second replaces the first
    }
    EXPECT_EQ(InvitationsFor("ann"), "ben cat dan "); // only three per minute
    EXPECT_EQ(InvitationsFor("ann"), "");
    Clock::Turn(61);
    EXPECT_EQ(InvitationsFor("ann"), "eve ");
    Kept.Change("UPDATE push_messages SET taken = 2 * taken"); // as if fetched while the clock was wrong
    Invite("cat", "ann");
    EXPECT_EQ(InvitationsFor("ann"), "cat ");
    Invite("ben", "ann");
    for (int i = 0; i < 8; ++i) // only the latest 8 accounts of a device are checked
        Kept.Change("INSERT INTO users (uid, first_login, last_login, device_token) VALUES (?, '', 'b', 'ann')", {i});
    EXPECT_EQ(InvitationsFor("ann"), "");
    Kept.Change("UPDATE users SET last_login = 'c' WHERE uid = 'ann'"); // she signs in again on this shared device
    EXPECT_EQ(InvitationsFor("ann"), "ben ");
    Invite("ben", "ann");
    Clock::Turn(86401);
    EXPECT_EQ(InvitationsFor("ann"), "");
    Invite("ben", "ann");
    Guests[1]->OnEnd();
    Pass(600, 1);
    EXPECT_EQ(InvitationsFor("ann"), "");
}

// Clients send analytics without a login, so anybody can.
TEST_F(EntryTest, StrangersCannotFillTheDiskWithAnalyticsEvents) {
    Open(0);
    Backend backend{Kept, Tables, Rules, *Server, "", 8090, ""};
    Router router(Kept);
    AddTelemetry(router, backend);
    auto tell = [&](const char* caller, size_t size) {
        std::string event = R"({"Event":"")";
        event.insert(event.size() - 1, size - event.size() - 1, 'x');
        return router.Answer({"POST", "/analytics/log/generic", event + "}", "", "", caller}).Status;
    };
    EXPECT_EQ(tell("flood", 430), 200); // as large as the event that reports a catch
    EXPECT_EQ(tell("flood", 501), 400);
    int kept = 0;
    for (int i = 0; i < 12000; ++i) kept += tell("flood", 100) == 200;
    EXPECT_GT(kept, 9000); // enough for a household that fishes all day
    EXPECT_LT(kept, 10000);
    EXPECT_EQ(tell("player", 100), 200);

    // Whoever runs the server reads crash reports in a terminal, so control characters are replaced.
    std::string crash = "Tidewake 7\n\x1b]52;c;bHM=\a\xc2\x9b;H";
    EXPECT_EQ(router.Answer({"POST", "/crash/report", crash, "", "", "player"}).Status, 200);
    EXPECT_EQ(Kept.Select("SELECT report FROM crashes")[0].Text(0), "Tidewake 7\n?]52;c;bHM=???;H");
}

// Runs the whole server. One client sends thousands of requests, leaves its room and joins again, ten times over.
TEST(CrowdTest, AFloodingClientDoesNotKeepOthersFromPlaying) {
    constexpr double FRAME = 1 / 60.0;
    LogCapture log;
    InProcessServer server;
    Scene scene;
    auto pass = [&](double seconds) {
        for (double left = seconds; left > 0; left -= FRAME) {
            scene.RunFrame(FRAME);
            InProcessServer::Pass(FRAME);
        }
    };
    Angler player, flood;
    for (Angler* angler : {&player, &flood}) {
        angler->Player = &NewChild<HeadlessClient>(scene.Root()).Setup(OwnAddress(), "Ann", [](auto&) {});
        angler->Player->HeardEvent.Join(*angler, &Angler::Hear);
        pass(2);
        ASSERT_TRUE(angler->Hook);
    }
    int answers = 0;
    for (int visit = 0; visit < 10; ++visit) {
        flood.Heard.clear(), player.Heard.clear();
        if (flood.Player->Connection())
            for (int i = 0; i < 2000; ++i) flood.Say(NetworkMessageFishBookRequest());
        player.Say(NetworkMessageFishBookRequest());
        pass(0.2);
        EXPECT_TRUE(player.Has(Type::FishBookUpdate));
        answers += int(std::ranges::count(flood.Heard, Type::FishBookUpdate));
        flood.Player->Enter();
        pass(0.5);
    }
    EXPECT_GT(answers, 1000);
    EXPECT_LT(answers, 7000);
}
}
}
