// Who gets into which room, and who has to wait outside.

#include "engine/device/files.h"
#include "engine/log.h"
#include "gamedata/signing_key.h"
#include "server/admission.h"
#include "server/game/game_server.h"
#include "tests/server/sea_test.h"
#include "tests/world.h"

#include <gtest/gtest.h>

namespace tidewake::server {
namespace {

struct Guest : ServerSocket {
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
    Keeper Hand{Loop, Kept, ":memory:"};
    std::unique_ptr<GameServer> Server;
    std::vector<std::shared_ptr<Guest>> Guests;

    void Open(int simulatedPlayers, bool teaches = true) {
        Clock::Hold();
        const std::string& folder = Files::GameDataFolder();
        ASSERT_TRUE(SigningKey::Load(folder) && Rules.Load(folder) && Tables.Load(folder));
        Server = std::make_unique<GameServer>(Loop, Hand, ServerData{Kept, Tables, Rules, teaches}, simulatedPlayers);
    }
    ~EntryTest() override { Clock::SetRate(1); }

    SecureTokenServerResponse TokenOf(const std::string& uid, const std::string& wish) {
        auto place = Server->WayIn(uid, wish);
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

TEST_F(EntryTest, ATokenIsAPlace) {
    Open(3, false);
    int places = Tables.GameStageDB().Find(Stage)->MaxPlayerCount - 3;
    std::vector<SecureTokenServerResponse> tokens;
    for (int i = 0; i < 3 * places; ++i)
        for (int again = 0; again < 3; ++again) { // only the last one counts
            auto token = TokenOf("player" + std::to_string(i));
            if (again == 2) tokens.push_back(token);
        }
    EXPECT_TRUE(Server->PlayersByStage().empty()); // no room opens for a token
    for (auto& token : tokens) EXPECT_TRUE(Enter(token).IsIn);
    EXPECT_EQ(Server->PlayersByStage()[0].second, 3 * (places + 3));
    Pass(0.2, 0.1);

    // Full for strangers; simulated players make room for friends, and who was there comes back.
    std::string room = tokens[0].Parse().RoomID;
    EXPECT_NE(TokenOf("stranger", room).Parse().RoomID, room);
    for (int i = 0; i < 4; ++i) {
        std::string uid = "friend" + std::to_string(i);
        Kept.Change("INSERT INTO friends (uid, friend) VALUES (?, 'player0')", {uid});
        auto token = TokenOf(uid, i % 2 ? room : "player0");
        EXPECT_EQ(token.Parse().RoomID == room, i < 3);
        EXPECT_TRUE(Enter(token).IsIn);
    }
    EXPECT_EQ(Server->PlayersByStage()[0].second, 3 * (places + 3) + 1 + 3);
    EXPECT_EQ(TokenOf("player0", "").Parse().RoomID, room);

    // What nobody uses is free again.
    auto late = TokenOf("late");
    for (int i = 1; i < places; ++i) TokenOf("lazy" + std::to_string(i));
    EXPECT_NE(TokenOf("next").Parse().RoomID, late.Parse().RoomID);
    Clock::Turn(62);
    EXPECT_EQ(Enter(late).Refused, DisconnectReason::TokenExpired);
    EXPECT_EQ(Enter(tokens[0]).Refused, DisconnectReason::InvalidToken); // used before
}

TEST_F(EntryTest, EverybodyComesOutSomewhere) {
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
        {sixth, "", fifth}, // it was open before an update
        {"gone", "", fifth},
        {second, fifth, fifth},
        {second, sixth, second},
        {second, "a room that has closed", second},
    };
    for (auto& way : ways) {
        Kept.Change("UPDATE users SET last_stage = ?", {way.Last});
        EXPECT_EQ(Server->WayIn("ann", way.Wish).Stage, way.Stage) << way.Last << " " << way.Wish;
    }
}

TEST_F(EntryTest, NobodyComesInHalfWhileTheDiskIsFull) {
    Open(0);
    LogCapture log;
    ASSERT_TRUE(Enter(TokenOf("ann")).IsIn);
    std::vector<SecureTokenServerResponse> tokens;
    for (int i = 0; i < 100; ++i) tokens.push_back(TokenOf("player" + std::to_string(i)));
    Kept.Change("PRAGMA max_page_count = 1"); // as many as there are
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

TEST_F(EntryTest, ADiskThatTakesNothingEndsNoServer) {
    Open(3);
    LogCapture log;
    ASSERT_TRUE(Enter(TokenOf("ann")).IsIn);
    Kept.Change("PRAGMA query_only = 1");
    const uint8_t nothing[] = {255};
    for (int i = 0; i < 60 && !log.Has("begin anew"); ++i) { // until somebody new would join her
        Guests[0]->OnBinary(nothing);
        Pass(10, 0.1);
    }
    EXPECT_TRUE(log.Has("begin anew"));
    Kept.Change("PRAGMA query_only = 0");
    EXPECT_TRUE(Enter(TokenOf("ann")).IsIn);
}

TEST_F(EntryTest, NewcomersWaitWhileTheServerIsTooBusy) {
    Open(0);
    for (int i = 0; i < 60; ++i) ASSERT_TRUE(Enter(TokenOf("player" + std::to_string(i))).IsIn);
    Pass(10, 1 / 60.0);
    EXPECT_FALSE(Server->IsTooBusyFor("newcomer"));
    Pass(1, 1); // one hang is no overload
    EXPECT_FALSE(Server->IsTooBusyFor("newcomer"));
    Pass(5, 0.25);
    EXPECT_TRUE(Server->IsTooBusyFor("newcomer"));
    Guests[7]->OnEnd();
    Pass(20, 0.25);
    EXPECT_FALSE(Server->IsTooBusyFor("player7")); // comes back soon
    EXPECT_FALSE(Server->IsTooBusyFor("player8")); // changes place
    Pass(20, 1 / 60.0);
    EXPECT_FALSE(Server->IsTooBusyFor("newcomer"));
}

// The whole server: a guest asks for all at once, hangs up and comes again.
TEST(CrowdTest, OneGuestDoesNotTakeTheGameFromTheOthers) {
    constexpr double FRAME = 1 / 60.0;
    LogCapture log;
    ServedWorld world;
    Scene stage;
    auto pass = [&](double seconds) {
        for (double left = seconds; left > 0; left -= FRAME) {
            stage.RunFrame(FRAME);
            ServedWorld::Pass(FRAME);
        }
    };
    Angler player, flood;
    for (Angler* angler : {&player, &flood}) {
        angler->Player = &NewChild<Visitor>(stage.Root()).Setup(OwnAddress(), "Ann", [](auto&) {});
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
