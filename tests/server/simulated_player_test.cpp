// Simulated players: they catch fish on every stage, don't disturb the first lessons or other players' boats, and greet
// back a player who is alone with them.

#include "engine/device/files.h"
#include "gamedata/signing_key.h"
#include "server/game/simulated_players.h"
#include "tests/seed.h"

#include <gtest/gtest.h>

namespace tidewake::server {
namespace {

struct SimulatedPlayerTest : testing::Test {
    static constexpr double MINUTE = 60; // seconds

    Store Kept{":memory:"};
    GameDatabases Tables;
    ServerRules Rules;
    ServerData Data{Kept, Tables, Rules};
    std::unique_ptr<Room> TestRoom;
    SimulatedPlayers::ByRoom Others;
    std::unique_ptr<SimulatedPlayers> Players;
    int Greetings = 0; // hellos that real players have received

    SimulatedPlayerTest() {
        Clock::Hold();
        Random::Global() = SeededRandom();
        const std::string& folder = Files::GameDataFolder();
        EXPECT_TRUE(SigningKey::Load(folder) && Rules.Load(folder) && Tables.Load(folder));
    }
    ~SimulatedPlayerTest() override { Clock::SetRate(1); }

    void Open(const GameStageConfig& stage) {
        Players.reset();
        TestRoom = std::make_unique<Room>("room", stage, Data);
        Players = std::make_unique<SimulatedPlayers>(*TestRoom, Data, 3, "1", Others);
        Arrive(1);
    }
    void Arrive(uint64_t id) {
        auto client = std::make_unique<Client>(Data, TestRoom->Stage(), std::to_string(id));
        client->Id = id;
        client->Send = [this](std::vector<uint8_t> frame) {
            ByteReader reader(frame);
            for (uint8_t type; (type = reader.ReadByte()) != 255;)
                if (NetworkMessageType(type) == NetworkMessageType::EmoteMessage)
                    Greetings += ReadTable<wire::MessageEmote>(reader).emote_hashed_id() == HELLO;
                else
                    reader.ReadBody();
        };
        client->End = [](DisconnectReason) {};
        TestRoom->Join(std::move(client));
    }
    void Pass(double seconds) {
        for (double left = seconds; left > 0; left -= FishSchool::TICK) {
            Clock::Turn(FishSchool::TICK);
            for (auto& [id, client] : TestRoom->Clients()) client->LastHeard = Clock::Seconds();
            Players->Act();
            TestRoom->Tick();
        }
    }
    template<class Create> void Say(uint64_t id, Create create) {
        ByteWriter frame;
        WriteTable(frame, create);
        frame.WriteByte(255);
        TestRoom->Receive(id, frame.Take());
    }
    int Greet(uint64_t id) { // returns how many greetings come back
        Greetings = 0;
        Say(id, [&](auto& b) { return wire::CreateMessageEmote(b, HELLO, id); });
        Pass(5);
        // Don't count the greeting itself, which each of the other real players has received.
        return Greetings - (TestRoom->HumanCount() - 1);
    }
    Client& RealPlayer() { return *TestRoom->Clients().at(1); }
    void Land() {
        auto weak = std::ranges::find_if(TestRoom->Entities(), [&](auto& entity) {
            return entity.second.Fish && !entity.second.Owner &&
                   entity.second.Fish->HitPoints <= TestRoom->AttackOf(RealPlayer());
        });
        ASSERT_NE(weak, TestRoom->Entities().end());
        TestRoom->Bite(RealPlayer(), weak->second);
        Say(1, [&](auto& b) { return wire::CreateMessageHookCollected(b, RealPlayer().Hook, weak->first); });
        Pass(1);
    }
    float SeaEnd() const { return float(TestRoom->Stage().WorldWidth) / 2 - 4; } // X of a boat at the right end
    // Puts the boat at x, and the hook this far from the boat, towards the middle of the sea.
    void MoveRealPlayer(float x, float hook = 6) {
        std::vector<wire::SyncEntityState> states{{RealPlayer().Boat, 0, ToNet({x, 0}), 0},
                                                  {RealPlayer().Hook, 0, ToNet({x + (x < 0 ? hook : -hook), -5}), 0}};
        Say(1, [&](auto& b) { return wire::CreateMessageSyncEntities(b, b.CreateVectorOfStructs(states)); });
        float sight = float(TestRoom->Stage().WorldWidth) / 2 - 8;
        Say(1, [&](auto& b) {
            return wire::CreateMessageClientCameraInfo(b, 16,
                                                       NetworkMessageUtil::PosToNet(std::clamp(x, -sight, sight)));
        });
    }
    int CountSimulated() { return int(TestRoom->Clients().size()) - TestRoom->HumanCount(); }
};

TEST_F(SimulatedPlayerTest, CatchesFishOnEveryStage) {
    Data.HasTutorials = false;
    std::set<Rarity> looks;
    for (const GameStageConfig& stage : Tables.GameStageDB().GetGameStageConfigs()) {
        Open(stage);
        Pass(10 * MINUTE);
        for (auto& [id, client] : TestRoom->Clients()) {
            if (!client->IsSimulated) continue;
            const Profile& profile = client->Profile;
            EXPECT_GT(profile.Fishes().size(), 1) << "Simulated player " << client->Uid << " on " << stage.Id;
            uint16_t look = profile.Kit(profile.Loadout()[GoodsType::Fisher])->GearHashedID;
            looks.insert(Tables.GearDB().GetConfigByHashedId(look)->Rarity);
        }
    }
    EXPECT_EQ(looks.size(), 6) << "Simulated players must wear characters, and costumes of each rarity";
    // Only three simulated players are on the leaderboards, however many rooms there are.
    const GameStageConfig& first = *Tables.GameStageDB().GetFirstAdventureGameStage();
    Room full("full", first, Data);
    Others.try_emplace(full.Id(), full, Data, 3, "1", Others);
    Open(first);
    Pass(10 * MINUTE);
    EXPECT_EQ(Kept.Select("SELECT DISTINCT uid FROM scores").size(), 3);
}

TEST_F(SimulatedPlayerTest, JoinsEvenIfTheGameHasOnlyOnePlayableCharacter) {
    Data.HasTutorials = false;
    for (const GearConfig* look : Tables.GearDB().GetConfigs(GoodsType::Fisher))
        if (look->IsCharacter() && look != Tables.GearDB().GetDefaultConfig(GoodsType::Fisher))
            const_cast<GearConfig*>(look)->Rarity = Rarity::Common;
    Open(*Tables.GameStageDB().GetFirstAdventureGameStage());
    EXPECT_EQ(CountSimulated(), 3);
}

TEST_F(SimulatedPlayerTest, SimulatedPlayersJoinABeginnerOneByOneAndAreReplacedIfTheyLeave) {
    constexpr int FAR_FROM_THE_NEXT_LEVEL = 1500; // experience
    Kept.Change("INSERT INTO users (uid, first_login, last_login, xp) VALUES ('1', '', '', ?)",
                {FAR_FROM_THE_NEXT_LEVEL});
    Open(*Tables.GameStageDB().GetFirstAdventureGameStage());
    EXPECT_EQ(CountSimulated(), 1);
    Pass(4 * MINUTE);
    Land();
    RealPlayer().CompleteTutorial(int(TutorialID::Kit));
    Land();
    // When a simulated player joins, the lesson about friends can start. So simulated players join only after a catch
    // without another lesson.
    EXPECT_EQ(CountSimulated(), 1);
    Land();
    EXPECT_EQ(CountSimulated(), 2);
    RealPlayer().CompleteTutorial(int(TutorialID::Friends));
    Pass(2 * MINUTE);
    EXPECT_EQ(CountSimulated(), 3);
    Players->RemoveOne();
    Pass(2 * MINUTE);
    EXPECT_EQ(CountSimulated(), 2);
    Pass(2 * MINUTE);
    EXPECT_EQ(CountSimulated(), 3);
}

TEST_F(SimulatedPlayerTest, KeepsItsAccountIfItsStageNowRequiresAHigherPlayerLevel) {
    Data.HasTutorials = false;
    GameStageConfig stage = *Tables.GameStageDB().Find("gameStageAdventure5");
    auto seen = [&] {
        Open(stage);
        std::set<std::string> uids;
        for (auto& [id, client] : TestRoom->Clients()) uids.insert(client->Uid);
        return uids;
    };
    auto before = seen();
    EXPECT_EQ(before.size(), 4);
    stage.LevelRequired += 5;
    EXPECT_EQ(seen(), before);
    Open(*Tables.GameStageDB().Find("gameStageAdventure6"));
    for (auto& [id, client] : TestRoom->Clients())
        if (client->IsSimulated) EXPECT_FALSE(before.contains(client->Uid));
}

TEST_F(SimulatedPlayerTest, KeepsAwayFromRealPlayersBoats) {
    constexpr float BOAT = 4; // least distance between boats, in world units
    Data.HasTutorials = false;
    Open(*Tables.GameStageDB().GetFirstAdventureGameStage());
    for (float x : {0.f, 8.f, -SeaEnd(), SeaEnd()}) {
        MoveRealPlayer(x);
        Pass(10); // gives simulated players time to move away from this boat
        for (int second = 0; second < 5 * MINUTE; ++second) {
            Pass(1);
            for (auto& [id, client] : TestRoom->Clients())
                if (client->IsSimulated)
                    ASSERT_GE(std::abs(TestRoom->BoatPosition(*client).X - x), BOAT)
                        << "A simulated player is too close to the real player at " << x;
        }
    }
}

TEST_F(SimulatedPlayerTest, ARealPlayerAtTheEdgeOfTheSeaStillGetsEnoughFish) {
    Data.HasTutorials = false;
    Open(*Tables.GameStageDB().GetFirstAdventureGameStage());
    constexpr int CASTS = 100;
    double waited = 0;
    for (int i = 0; i < CASTS; ++i) {
        Say(1, [&](auto& b) { return wire::CreateMessageLineCast(b, RealPlayer().Boat, 1); });
        MoveRealPlayer(-SeaEnd(), i % 2 ? 6 : -3.5f);
        for (; !RealPlayer().Line.Fish; waited += FishSchool::TICK) Pass(FishSchool::TICK);
        EXPECT_LT(std::abs(TestRoom->Find(RealPlayer().Line.Fish)->Fish->Position.X), SeaEnd() + 4)
            << "The fish has bitten from beyond the end of the sea";
        Pass(10); // the fish fights
        TestRoom->Despawn(RealPlayer().Line.Fish);
        Say(1, [&](auto& b) { return wire::CreateMessageLineBroken(b, RealPlayer().Hook); });
    }
    EXPECT_LT(waited / CASTS, 7); // maximum average number of seconds until a bite
}

TEST_F(SimulatedPlayerTest, ReturningPlayersArriveNextToSimulatedOnes) {
    Data.HasTutorials = false;
    Open(*Tables.GameStageDB().GetFirstAdventureGameStage());
    MoveRealPlayer(-SeaEnd());
    Pass(3 * MINUTE); // simulated players and fish follow the player to the end of the sea
    TestRoom->Leave(1);
    Arrive(1);
    float nearest = SeaEnd();
    for (auto& [id, client] : TestRoom->Clients())
        if (client->IsSimulated)
            nearest =
                std::min(nearest, std::abs(TestRoom->BoatPosition(*client).X - TestRoom->BoatPosition(RealPlayer()).X));
    EXPECT_LT(nearest, 12);
}

TEST_F(SimulatedPlayerTest, ArrivingPlayersSeeTheirNeighboursCompletelyOrNotAtAll) {
    Data.HasTutorials = false;
    Open(*Tables.GameStageDB().GetFirstAdventureGameStage());
    for (int i = 0; i < 50; ++i) {
        TestRoom->Leave(1);
        Pass(20);
        Arrive(1);
        for (auto& [id, client] : TestRoom->Clients()) {
            float away = std::abs(TestRoom->BoatPosition(*client).X - TestRoom->BoatPosition(RealPlayer()).X);
            if (client->IsSimulated)
                EXPECT_TRUE((away > 4.9f && away < 5.6f) || away > 9.9f) << "A neighbour is " << away << " units away";
        }
    }
}

TEST_F(SimulatedPlayerTest, GreetsAPlayerBackIfNoOtherRealPlayerIsInTheRoom) {
    Open(*Tables.GameStageDB().GetFirstAdventureGameStage());
    Arrive(2);
    EXPECT_EQ(Greet(1), 0);
    TestRoom->Leave(2);
    EXPECT_EQ(Greet(1), 1);
    EXPECT_EQ(Greet(1), 0);
}
}
}
