// Simulated players: they can fish where they are, leave the first lessons in peace, and answer who is alone with them.

#include "engine/device/files.h"
#include "gamedata/signing_key.h"
#include "server/game/company.h"

#include <gtest/gtest.h>

namespace tidewake::server {
namespace {

struct CompanyTest : testing::Test {
    static constexpr double MINUTE = 60; // seconds

    Store Kept{":memory:"};
    GameDatabases Tables;
    ServerRules Rules;
    ServerData Data{Kept, Tables, Rules};
    std::unique_ptr<Room> Place;
    std::unique_ptr<Company> Mates;
    int Greetings = 0; // that somebody hears

    CompanyTest() {
        Clock::Hold();
        const std::string& folder = Files::GameDataFolder();
        EXPECT_TRUE(SigningKey::Load(folder) && Rules.Load(folder) && Tables.Load(folder));
    }
    ~CompanyTest() override { Clock::SetRate(1); }

    void Open(const GameStageConfig& stage) {
        Mates.reset();
        Place = std::make_unique<Room>("room", stage, Data);
        Mates = std::make_unique<Company>(*Place, Data, 3, "1");
        Arrive(1);
    }
    void Arrive(uint64_t id) {
        auto client = std::make_unique<Client>(Data, Place->Stage(), std::to_string(id));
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
        Place->Join(std::move(client));
    }
    void Pass(double seconds) {
        for (double left = seconds; left > 0; left -= FishSchool::TICK) {
            Clock::Turn(FishSchool::TICK);
            for (auto& [id, client] : Place->Clients()) client->LastHeard = Clock::Seconds();
            Mates->Act();
            Place->Tick();
        }
    }
    int Greet(uint64_t id) { // and what comes back
        Greetings = 0;
        ByteWriter frame;
        WriteTable(frame, [&](auto& b) { return wire::CreateMessageEmote(b, HELLO, id); });
        frame.WriteByte(255);
        Place->Receive(id, frame.Take());
        Pass(5);
        return Greetings - (Place->People() - 1); // who hear the greeting itself
    }
    int Simulated() { return int(Place->Clients().size()) - Place->People(); }
};

TEST_F(CompanyTest, CatchesSomethingInEveryPlace) {
    Data.HasTutorials = false;
    for (const GameStageConfig& stage : Tables.GameStageDB().GetGameStageConfigs()) {
        Open(stage);
        Pass(10 * MINUTE);
        for (auto& [id, client] : Place->Clients())
            if (client->IsSimulated) EXPECT_GT(client->Profile.Fishes().size(), 1) << client->Uid << " " << stage.Id;
    }
    // One family of players on the boards is enough.
    EXPECT_EQ(Kept.Select("SELECT DISTINCT uid FROM scores").size(), 3);
}

TEST_F(CompanyTest, ComesBitByBitToWhoIsNewAndComesBackToEverybody) {
    Open(*Tables.GameStageDB().GetFirstAdventureGameStage());
    EXPECT_EQ(Simulated(), 1);
    Pass(3 * MINUTE + 1);
    EXPECT_EQ(Simulated(), 2);
    Pass(2 * MINUTE);
    EXPECT_EQ(Simulated(), 3);
    Mates->MakeRoom();
    Pass(2 * MINUTE);
    EXPECT_EQ(Simulated(), 2);
    Pass(2 * MINUTE);
    EXPECT_EQ(Simulated(), 3);
}

TEST_F(CompanyTest, GreetsBackOnceWhoIsAloneWithIt) {
    Open(*Tables.GameStageDB().GetFirstAdventureGameStage());
    Arrive(2);
    EXPECT_EQ(Greet(1), 0);
    Place->Leave(2);
    EXPECT_EQ(Greet(1), 1);
    EXPECT_EQ(Greet(1), 0);
}

}
}
