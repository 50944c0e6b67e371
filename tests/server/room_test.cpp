// One room without a network: what a player owns, spends and is told.

#include "engine/device/files.h"
#include "engine/log.h"
#include "gamedata/signing_key.h"
#include "server/game/room.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace tidewake::server {
namespace {

using Type = NetworkMessageType;

struct RoomTest : testing::Test {
    LogCapture Log;
    std::string Path = Files::DataFolder() + "/room-" + std::to_string(getpid()) + ".db";
    Store Kept{Path};
    GameDatabases Tables;
    ServerRules Rules;
    std::unique_ptr<ServerData> Data;
    std::unique_ptr<Room> Place;
    std::map<Type, int> Told; // how often
    std::vector<FishBookEntryProfile> Book;

    RoomTest() {
        const std::string& folder = Files::GameDataFolder();
        EXPECT_TRUE(
            SigningKey::Load(folder) && Rules.Load(folder) &&
            Tables.Load(*Files::Read(folder + "/ConfigManifest.json"), *Files::Read(folder + "/Database.bytes")));
        Data = std::make_unique<ServerData>(ServerData{Kept, Tables, Rules});
        Place = std::make_unique<Room>("room", *Tables.GameStageDB().GetFirstAdventureGameStage(), *Data);
        auto client = std::make_unique<Client>();
        client->Id = 1;
        client->Profile = std::make_unique<Profile>(*Data, client->Uid = "ann");
        client->Send = [this](std::vector<uint8_t> frame) { Hear(frame); };
        client->End = [](DisconnectReason) {};
        Place->Join(std::move(client));
    }
    ~RoomTest() override {
        for (const char* end : {"", "-wal", "-shm"}) std::filesystem::remove(Path + end);
    }

    Client& Ann() { return *Place->Clients().at(1); }
    template<class Create> void Say(Type type, Create create) {
        Told.clear();
        ByteWriter frame;
        WriteTable(frame, type, create);
        frame.WriteByte(255);
        Place->Receive(1, frame.Take());
    }
    void Hear(std::span<const uint8_t> frame) {
        ByteReader reader(frame);
        for (uint8_t type; (type = reader.ReadByte()) != 255;) {
            ++Told[Type(type)];
            if (Type(type) != Type::FishBookUpdate) {
                reader.ReadBody();
                continue;
            }
            Book.clear();
            for (auto* entry : *ReadTable<wire::MessageFishBookUpdate>(reader).fishes())
                Book.push_back(
                    {entry->id(), entry->scale(), entry->count_and_level() >> 4, entry->count_and_level() & 15});
        }
    }
    int CountFish(Rarity below) {
        return int(std::ranges::count_if(Place->Entities(), [below](auto& entity) {
            return entity.second.Fish && entity.second.Fish->Species->Rarity < below;
        }));
    }
};

TEST_F(RoomTest, FishAreRaisedWithWhatTheyCostAndTheBookIsToldRight) {
    uint16_t goldfish = CRC::CRC16("fishGoldfish");
    auto upgrade = [&] {
        Say(Type::FishUpgrade, [&](auto& b) { return wire::CreateMessageFishUpgrade(b, goldfish); });
    };
    Ann().Profile->ChangeFish({goldfish, 1.5f, 5, 0});
    upgrade(); // without a coin
    ASSERT_EQ(Book.size(), 1u);
    EXPECT_EQ(std::pair(Book[0].Count, Book[0].Level), std::pair(5, 0));
    Ann().Profile->Exchange({}, GoodsItem(LootItem{LootID::Coin, 100}));
    upgrade();
    EXPECT_EQ(std::pair(Book[0].Count, Book[0].Level), std::pair(3, 1));
    constexpr int COST = 15, SECOND_LEVEL = 100; // its experience is worth one
    EXPECT_EQ(Ann().Profile->Amount(GoodsType::Loot, uint16_t(LootID::Coin)), 100 - COST + SECOND_LEVEL);
    EXPECT_EQ(Told[Type::GoodsInventoryUpdate], 1);

    // What a catch has just brought is still flying into the player's counter.
    Ann().HeldBack[GoodsType::Loot] = std::nullopt;
    upgrade();
    EXPECT_EQ(Told[Type::GoodsInventoryUpdate], 0);
    EXPECT_GT(Ann().HeldBack[GoodsType::Loot], Clock::Seconds() + 4);
    Ann().HeldBack[GoodsType::Loot] = Clock::Seconds();
    Place->Tick();
    EXPECT_EQ(Told[Type::GoodsInventoryUpdate], 1);
}

TEST_F(RoomTest, PowerUpsWorkOnceEach) {
    auto use = [&](const char* id) {
        Say(Type::PowerUpUse, [&](auto& b) { return wire::CreateMessagePowerUpUse(b, CRC::CRC16(id)); });
        return Told[Type::PowerUpActivated];
    };
    int common = CountFish(Rarity::Uncommon);
    ASSERT_GT(common, 0);
    EXPECT_EQ(use("powerKillAllFishUncommon"), 0); // there is none
    EXPECT_EQ(CountFish(Rarity::Uncommon), common);
    for (const char* id : {"powerKillAllFishUncommon", "powerSpawnShoal"})
        Ann().Profile->Exchange({}, GoodsItem(GoodsType::PowerUp, CRC::CRC16(id), 1));
    EXPECT_EQ(use("powerKillAllFishUncommon"), 1);
    EXPECT_EQ(CountFish(Rarity::Uncommon), 0);
    EXPECT_EQ(use("powerKillAllFishUncommon"), 0);
    EXPECT_EQ(use("powerSpawnShoal"), 1);
    EXPECT_EQ(Told[Type::FishSpawn], 10);
}

TEST_F(RoomTest, ACollectionPaysEachGradeOnce) {
    auto redeem = [&] {
        Say(Type::CollectionRedeemRequest,
            [](auto& b) { return wire::CreateMessageCollectionRedeemRequest(b, 0, uint8_t(Rarity::Common)); });
        return Told[Type::CollectionRedeemReply];
    };
    const char* species[] = {"fishGoldfish", "fishSardine", "fishFanGuppy", "fishBeachCrab"};
    for (const char* id : species) {
        EXPECT_EQ(redeem(), 0) << id;
        Ann().Profile->ChangeFish({CRC::CRC16(id), 1.3f, 1, 0}); // grade C
    }
    EXPECT_EQ(redeem(), 1); // for D
    EXPECT_EQ(redeem(), 1); // for C
    EXPECT_EQ(redeem(), 0);
    EXPECT_EQ(Ann().Profile->Amount(GoodsType::Loot, uint16_t(LootID::Cash)), 1 + 2);
}

}
}
