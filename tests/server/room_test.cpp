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

TEST_F(RoomTest, WhatIsBoughtIsPaidOnce) {
    auto buy = [&](const std::string& product) {
        Say(Type::ProductBuyRequest,
            [&](auto& b) { return wire::CreateMessageProductBuyRequest(b, CRC::CRC16(product)); });
        return Told[Type::ProductBuyReply];
    };
    auto coins = [&] { return Ann().Profile->Amount(GoodsType::Loot, uint16_t(LootID::Coin)); };
    uint16_t squid = CRC::CRC16("baitSquid");
    EXPECT_EQ(buy("productBaitSquid"), 0);
    EXPECT_EQ(Told[Type::GoodsInventoryUpdate], 2); // the client had booked both already
    Ann().Profile->Exchange({}, GoodsItem(LootItem{LootID::Coin, 5000}));
    EXPECT_EQ(buy("productBaitSquid"), 1);
    EXPECT_EQ(buy("productAdWatchShrimp"), 0); // is not for money
    EXPECT_EQ(std::pair(coins(), Ann().Profile->Amount(GoodsType::Bait, squid)), std::pair(2000, 10));

    // The day's gear: the same for the whole day, and each piece once
    auto offers = [&] {
        Say(Type::ProductKitOffersRequest, [](auto& b) { return wire::CreateMessageProductKitOffersRequest(b); });
        std::string kits;
        for (auto& row : Kept.Select("SELECT kit FROM kit_offers WHERE uid = 'ann' ORDER BY kit"))
            kits += row.Text(0) + " ";
        return kits;
    };
    EXPECT_EQ(buy("productKitUncommon1"), 0);
    std::string today = offers();
    EXPECT_EQ(std::ranges::count(today, ' '), 6);
    EXPECT_EQ(offers(), today);
    size_t owned = Ann().Profile->Kits().size();
    EXPECT_EQ(buy("productKitUncommon1"), 1);
    EXPECT_EQ(buy("productKitUncommon1"), 0);
    EXPECT_EQ(std::pair(coins(), Ann().Profile->Kits().size()), std::pair(1000, owned + 1));
}

TEST_F(RoomTest, ChestsUnlockOneByOneAndOpenOnce) {
    ChestSlots& chests = *Ann().Chests;
    auto act = [&](int slot, SlotAction action) {
        Say(Type::ChestSlotActionRequest,
            [&](auto& b) { return wire::CreateMessageChestSlotActionRequest(b, uint8_t(slot), uint8_t(action)); });
        return Told[Type::ChestOpenReply];
    };
    auto statuses = [&] {
        std::string text;
        for (const SlotState& slot : chests.Slots()) text += std::to_string(int(slot.Status));
        return text;
    };
    for (int i = 0; i < ChestSlots::COUNT + 1; ++i) chests.Add(CRC::CRC16("chestRare"));
    EXPECT_EQ(chests.Overflow(), CRC::CRC16("chestRare"));
    act(1, SlotAction::Unlock);
    act(2, SlotAction::Unlock); // one at a time
    act(2, SlotAction::Queue);  // for VIPs alone
    EXPECT_EQ(statuses(), "1311");
    EXPECT_EQ(act(1, SlotAction::Open), 0); // costs cash
    Ann().Profile->Exchange({}, GoodsItem(GoodsType::License, uint16_t(LicenseID::AdventureVIP), 1));
    Ann().Profile->Exchange({}, GoodsItem(LootItem{LootID::Cash, 30}));
    act(2, SlotAction::Queue);
    EXPECT_EQ(statuses(), "1321");
    EXPECT_EQ(act(1, SlotAction::Open), 1);
    EXPECT_EQ(statuses(), "1031"); // its turn
    EXPECT_EQ(Ann().Profile->Amount(GoodsType::Loot, uint16_t(LootID::Cash)), 30 - 4 * 6);
    EXPECT_EQ(act(1, SlotAction::Open), 0);
    chests.MakeReady(2);
    EXPECT_EQ(act(2, SlotAction::Open), 1); // free
    EXPECT_EQ(act(9, SlotAction::Open), 0);
    EXPECT_EQ(ChestSlots(*Data, "ann").Slots(), chests.Slots());
}

TEST_F(RoomTest, MissionsAndMailsPayOnce) {
    auto redeem = [&] {
        int before = Ann().Profile->Amount(GoodsType::Loot, uint16_t(LootID::Cash));
        Say(Type::MissionActionRequest, [](auto& b) {
            return wire::CreateMessageMissionActionRequest(b, CRC::CRC16("missionOpenChest"),
                                                           uint8_t(MissionAction::Redeem));
        });
        return Ann().Profile->Amount(GoodsType::Loot, uint16_t(LootID::Cash)) - before;
    };
    EXPECT_EQ(redeem(), 0);
    Ann().Profile->Exchange({}, GoodsItem(GoodsType::Chest, CRC::CRC16("chestGear"), 1));
    Say(Type::ChestOpenRequest,
        [](auto& b) { return wire::CreateMessageChestOpenRequest(b, CRC::CRC16("chestGear")); });
    EXPECT_EQ(redeem(), 1);
    EXPECT_EQ(redeem(), 0);

    auto open = [&] {
        Say(Type::InboxOpenRequest,
            [](auto& b) { return wire::CreateMessageInboxOpenRequest(b, b.CreateString("welcome-ann")); });
        return Ann().Profile->Amount(GoodsType::Bait, CRC::CRC16("baitGlow"));
    };
    EXPECT_EQ(open(), 3);
    EXPECT_EQ(open(), 3);
}

TEST_F(RoomTest, ActivitiesCountWhatTheyAskForAndPayWhoTookPart) {
    int64_t now = DateTime::UtcNow().UnixSeconds();
    auto& fish = Tables.FishDB();
    const FishConfig &sardine = *fish.GetConfig("fishSardine"), &goldfish = *fish.GetConfig("fishGoldfish");
    auto& kinds = Tables.ActivityDB();
    Activity together{.Config = kinds.Find("activityTogetherSpecies"),
                      .Target = &sardine,
                      .TargetAmount = 2,
                      .Start = now - 5,
                      .End = now + 5};
    EXPECT_FALSE(together.Count("ann", goldfish, 1.2f, 10));
    EXPECT_TRUE(together.Count("ann", sardine, 1.2f, 10));
    EXPECT_FALSE(together.Pays("ann"));
    EXPECT_TRUE(together.Count("ben", sardine, 1.2f, 10));
    EXPECT_TRUE(together.Pays("ann") && together.Pays("ben") && !together.Pays("cat"));

    Activity contest{.Config = kinds.Find("activityMostCoins"), .Start = now - 5, .End = now + 5};
    for (const char* uid : {"ann", "ben", "cat", "dan"}) contest.Count(uid, sardine, 1.2f, 10 + uid[0]);
    contest.Count("ann", goldfish, 1.2f, 500);
    EXPECT_EQ(contest.Ranking[0].UID, "ann");
    EXPECT_TRUE(contest.Pays("ann") && contest.Pays("dan") && contest.Pays("cat") && !contest.Pays("ben"));
    contest.End = now;
    EXPECT_FALSE(contest.Count("ben", sardine, 1.2f, 999));
}

}
}
