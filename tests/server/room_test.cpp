// One room without a network: what a player owns, spends and is told.

#include "common/enum_util.h"
#include "common/hashing.h"
#include "engine/device/files.h"
#include "engine/json.h"
#include "engine/log.h"
#include "gamedata/fish_util.h"
#include "gamedata/signing_key.h"
#include "model/leaderboard_id.h"
#include "protocol/chat_messages.h"
#include "server/game/kit_lottery.h"
#include "server/game/room.h"
#include "server/rest/router.h"
#include "tests/seed.h"

#include <ctime>
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace tidewake::server {
namespace {

using Type = NetworkMessageType;

constexpr std::pair COINS{GoodsType::Loot, uint16_t(LootID::Coin)};

struct RoomTest : testing::Test {
    LogCapture Log;
    std::string Path = Files::DataFolder() + "/room-" + std::to_string(getpid()) + ".db";
    Store Kept{Path};
    GameDatabases Tables;
    ServerRules Rules;
    std::unique_ptr<ServerData> Data;
    std::unique_ptr<Room> TestRoom;
    DisconnectReason Ended = DisconnectReason::None;
    std::map<Type, int> Received; // how often the client received each message
    int Power = 0, Baits = 0;     // from the latest ClientInfoUpdate
    std::vector<FishBookEntryProfile> Book;
    int Score = 0;                                         // of the contest's current leader
    std::map<std::pair<GoodsType, uint16_t>, int> Amounts; // as the client knows them

    RoomTest() {
        Clock::Hold();
        Random::Global() = SeededRandom();
        const std::string& folder = Files::GameDataFolder();
        EXPECT_TRUE(SigningKey::Load(folder) && Rules.Load(folder) && Tables.Load(folder));
        Data = std::make_unique<ServerData>(ServerData{Kept, Tables, Rules});
        TestRoom = std::make_unique<Room>("room", *Tables.GameStageDB().GetFirstAdventureGameStage(), *Data);
        Arrive(1, "ann").Send = [this](std::vector<uint8_t> frame) { Hear(frame); };
    }
    ~RoomTest() override {
        Clock::SetRate(1);
        for (const char* end : {"", "-wal", "-shm"}) std::filesystem::remove(Path + end);
    }

    Client& Arrive(uint64_t id, const char* uid) {
        auto client = std::make_unique<Client>(*Data, TestRoom->Stage(), uid);
        Client& here = *client;
        client->Id = id;
        client->Send = [](std::vector<uint8_t>) {};
        client->End = [this](DisconnectReason reason) { Ended = reason; };
        TestRoom->Join(std::move(client));
        return here;
    }
    Client& Ann() { return *TestRoom->Clients().at(1); }
    template<class Create> void Say(Create create) {
        Received.clear();
        ByteWriter frame;
        WriteTable(frame, create);
        frame.WriteByte(255);
        TestRoom->Receive(1, frame.Take());
    }
    void Hear(std::span<const uint8_t> frame) {
        ByteReader reader(frame);
        for (uint8_t type; (type = reader.ReadByte()) != 255;) {
            ++Received[Type(type)];
            if (Type(type) == Type::GoodsInventoryUpdate) {
                auto& goods = ReadTable<wire::MessageGoodsInventoryUpdate>(reader);
                for (auto* item : *goods.inventory()) Amounts[{GoodsType(goods.type()), item->id()}] = item->amount();
            } else if (Type(type) == Type::FishBookUpdate) {
                Book.clear();
                for (auto* entry : *ReadTable<wire::MessageFishBookUpdate>(reader).fishes())
                    Book.push_back(
                        {entry->id(), entry->scale(), entry->count_and_level() >> 4, entry->count_and_level() & 15});
            } else if (Type(type) == Type::ClientInfoUpdate) {
                auto* config = ReadTable<wire::MessageClientInfoUpdate>(reader).config();
                Power = config->fisher_power();
                Baits = config->bait_multiplier();
            } else if (Type(type) == Type::ActivityUpdate) {
                auto* ranking = ReadTable<wire::MessageActivityUpdate>(reader).leaderboard();
                Score = ranking->size() ? ranking->Get(0)->score() : 0;
            } else {
                reader.ReadBody();
            }
        }
    }
    void Pass(double seconds) {
        Received.clear();
        for (double left = seconds; left > 0; left -= FishSchool::TICK) {
            Clock::Turn(FishSchool::TICK);
            Ann().LastHeard = Clock::Seconds();
            TestRoom->Tick();
        }
    }
    void AnnounceOnly(const std::string& activity) {
        auto replace = [&](const char*, auto& table) {
            if constexpr (std::is_same_v<std::decay_t<decltype(table)>, ActivityDatabase>)
                FromJson(R"({"_activityConfig":[{"RandomWeight":1,"MaxPlayers":8,)" + activity + "}]}", table);
        };
        Tables.Fields(replace);
    }
    int CountFish(Rarity below) {
        return int(std::ranges::count_if(TestRoom->Entities(), [below](auto& entity) {
            return entity.second.Fish && entity.second.Fish->Species->Rarity < below;
        }));
    }
};

TEST_F(RoomTest, MessagesBeforeADamagedOneAreAnsweredInOrderAndLaterOnesAreIgnored) {
    std::vector<int> answers;
    Ann().Send = [&](std::vector<uint8_t> bytes) {
        ByteReader reader(bytes);
        for (uint8_t type; (type = reader.ReadByte()) != 255; reader.ReadBody()) answers.push_back(type);
    };
    const std::vector<uint8_t> noise{1, 2, 3};
    ByteWriter frame;
    WriteTable(frame, [](auto& b) { return wire::CreateMessageCollectionStateRequest(b); });
    frame.WriteMessage(Type(77), noise);             // no such message
    frame.WriteMessage(Type::InboxOpenReply, noise); // only servers send this one
    WriteTable(frame, [&](auto& b) { return wire::CreateMessageEntityRequest(b, Ann().Boat); });
    WriteTable(frame, [](auto& b) { return wire::CreateMessageBaitEquip(b, 1); }); // no such bait
    WriteTable(frame, [](auto& b) { return wire::CreateMessageClientInfoRequest(b, 1); });
    frame.WriteMessage(Type::FishUpgrade, noise);
    WriteTable(frame, [](auto& b) { return wire::CreateMessageMeteoStatusRequest(b); });
    frame.WriteByte(255);
    TestRoom->Receive(1, frame.Take());
    EXPECT_EQ(answers,
              (std::vector{int(Type::CollectionStateReply), int(Type::EntitySpawn), int(Type::ClientInfoUpdate)}));
}

TEST_F(RoomTest, UpgradingAFishCostsCoinsAndUpdatesTheFishBook) {
    uint16_t goldfish = CRC::CRC16("fishGoldfish");
    auto upgrade = [&] { Say([&](auto& b) { return wire::CreateMessageFishUpgrade(b, goldfish); }); };
    Ann().Profile.ChangeFish({goldfish, 1.5f, 5, 0});
    upgrade(); // refused, because the player has no coins
    ASSERT_EQ(Book.size(), 1u);
    EXPECT_EQ(std::pair(Book[0].Count, Book[0].Level), std::pair(5, 0));
    Ann().Profile.Exchange({}, GoodsItem(LootItem{LootID::Coin, 100}));
    upgrade();
    EXPECT_EQ(std::pair(Book[0].Count, Book[0].Level), std::pair(3, 1));
    EXPECT_EQ(Profile(*Data, "ann").Fish(goldfish).Level, 1); // also saved in the database
    const int COST = Tables.FishUpgradeDB().GetConfig("fishGoldfish", Rarity::Common)->GetCost(0)->Amount;
    auto coins = [&] { return Ann().Profile.Amount(GoodsType::Loot, uint16_t(LootID::Coin)); };
    EXPECT_EQ(coins(), 100 - COST);
    // The server sends the new amount at once, because the client has already subtracted the price.
    EXPECT_EQ(Amounts.at(COINS), 100 - COST);

    // The experience for the upgrade is added to the next catch, even in a later session. Two catches are enough for
    // the second level, which pays 100 coins.
    EXPECT_EQ(Ann().Profile.Xp(), 0);
    EXPECT_EQ(Profile(*Data, "ann").AddXp(1, "adventure"), 2);
    EXPECT_EQ(Ann().Profile.AddXp(1, "adventure"), 2);
    Ann().RewardLevel();
    EXPECT_EQ(Ann().Profile.AddXp(1, "adventure"), 1);
    EXPECT_EQ(coins(), 100 - COST + 100);
    // A catch adds at most one new level. Any experience beyond that is added to the next catch.
    int most = Tables.PlayerLevelDB().GetLevelXPNeeded("adventure", 4) - 1 - Ann().Profile.Xp();
    EXPECT_EQ(Ann().Profile.AddXp(most + 2, "adventure"), most);
    EXPECT_EQ(Ann().Profile.AddXp(1, "adventure"), 3);
}

TEST_F(RoomTest, AChatMessageReachesOthersOnlyIfItIsValidAndItsSenderHasTheVIPPass) {
    Client& ben = Arrive(2, "ben");
    Clock::Turn(4);
    auto isHeard = [&](const std::string& line) {
        Received.clear();
        ByteWriter frame;
        WriteTable(frame, [&](auto& b) { return wire::CreateMessageChat(b, b.CreateString(line)); });
        frame.WriteByte(255);
        TestRoom->Receive(ben.Id, frame.Take());
        return Received[Type::ChatMessage] > 0;
    };
    EXPECT_FALSE(isHeard("Ahoy"));
    ben.Profile.Exchange({}, GoodsItem(GoodsType::License, uint16_t(LicenseID::AdventureVIP), 1));
    std::string longest;
    for (int i = 0; i < NetworkMessageChatMessage::MOST_CHARACTERS; ++i) longest += "ü";
    for (auto& line : {std::string("Ahoy"), longest}) EXPECT_TRUE(isHeard(line)) << "Chat message: " << line;
    for (auto& line : {std::string(), longest + "!", std::string("a\nb"), std::string("a\x1B[2J")})
        EXPECT_FALSE(isHeard(line)) << "Chat message: " << line;
}

TEST_F(RoomTest, ChatAndEmotesAreRateLimited) {
    for (uint64_t id : {2, 3, 4, 5, 6}) Arrive(id, std::to_string(id).c_str());
    auto thank = [&](uint64_t id) {
        ByteWriter frame;
        WriteTable(frame, [](auto& b) { return wire::CreateMessageEmote(b, CRC::CRC16("txt_emoteThanks")); });
        frame.WriteByte(255);
        TestRoom->Receive(id, frame.Take());
    };
    auto heard = [&] {
        Received.clear();
        for (int i = 0; i < 10; ++i)
            for (uint64_t id : {2, 3, 4, 5}) thank(id);
        return Received[Type::EmoteMessage];
    };
    EXPECT_EQ(heard(), 0); // new players are silent for 3 seconds, so that others can mute them
    Clock::Turn(10);
    EXPECT_EQ(heard(), 15);
    EXPECT_EQ(heard(), 0);
    Clock::Turn(1);
    EXPECT_EQ(heard(), 3);
    thank(6);
    EXPECT_EQ(Received[Type::EmoteMessage], 4); // players who write rarely are heard even beyond the room's limit
}

TEST_F(RoomTest, UsingSeveralBaitsPerCastIsDisabledInTheTutorial) {
    auto choose = [&](int multiplier) {
        Say([&](auto& b) { return wire::CreateMessageBaitMultiplierRequest(b, uint16_t(multiplier)); });
        return Baits;
    };
    EXPECT_EQ(choose(5), 5);
    Kept.Change("INSERT INTO users (uid, first_login, last_login) VALUES ('ann', '', '')");
    for (auto [tags, baits] : {std::pair{"tester", 1}, {"tester,baitmultiplier", 2}}) {
        Kept.Change("UPDATE users SET tags = ?", {tags});
        TestRoom = std::make_unique<Room>("lessons", *Tables.GameStageDB().Find("gameStageTutorial"), *Data);
        Arrive(1, "ann").Send = [this](std::vector<uint8_t> frame) { Hear(frame); };
        EXPECT_EQ(choose(2), baits);
        Say([&](auto& b) { return wire::CreateMessageBaitEquip(b, CRC::CRC16("baitShrimp")); });
        int before = Ann().Profile.Amount(GoodsType::Bait, CRC::CRC16("baitShrimp"));
        Say([&](auto& b) { return wire::CreateMessageLineCast(b, Ann().Boat); });
        EXPECT_EQ(before - Ann().Profile.Amount(GoodsType::Bait, CRC::CRC16("baitShrimp")), baits);
    }
}

TEST_F(RoomTest, UsingAPowerUpConsumesIt) {
    auto use = [&](const char* id) {
        Say([&](auto& b) { return wire::CreateMessagePowerUpUse(b, CRC::CRC16(id)); });
        return Received[Type::PowerUpActivated];
    };
    int common = CountFish(Rarity::Uncommon);
    ASSERT_GT(common, 0);
    EXPECT_EQ(use("powerKillAllFishUncommon"), 0); // the player has none
    EXPECT_EQ(CountFish(Rarity::Uncommon), common);
    Ann().Profile.Exchange({}, GoodsItem(GoodsType::PowerUp, CRC::CRC16("powerKillAllFishUncommon"), 1));
    EXPECT_EQ(use("powerKillAllFishUncommon"), 1);
    EXPECT_EQ(CountFish(Rarity::Uncommon), 0);
    EXPECT_EQ(use("powerKillAllFishUncommon"), 0);
}

TEST_F(RoomTest, FewerRareFishAppearForAWhileAfterAPowerUpRemovesThemAll) {
    Rules.WantedFishShare = 0;
    int usual = CountFish(Rarity::Rare);
    Ann().Profile.Exchange({}, GoodsItem(GoodsType::PowerUp, CRC::CRC16("powerKillAllFishRare"), 1));
    Say([](auto& b) { return wire::CreateMessagePowerUpUse(b, CRC::CRC16("powerKillAllFishRare")); });
    EXPECT_EQ(CountFish(Rarity::Rare), 0);
    Pass(40);
    EXPECT_GT(CountFish(Rarity::Rare), 0);
    EXPECT_LT(CountFish(Rarity::Rare), usual * 3 / 4);
}

TEST_F(RoomTest, UsingSeveralBaitsPerCastDoesNotRaiseTheContestScore) {
    AnnounceOnly(R"("ID":"activityMostCoins","ScoreType":1)");
    Rules.QuickActivityAnnounceSeconds = 0;
    Ann().TutorialStates = Client::ALL_TUTORIALS;
    Say([](auto& b) { return wire::CreateMessageBaitEquip(b, CRC::CRC16("baitShrimp")); });
    Say([](auto& b) { return wire::CreateMessageBaitMultiplierRequest(b, 10); });
    Pass(0.1);
    Say([&](auto& b) { return wire::CreateMessageLineCast(b, Ann().Boat, 1); });
    Ann().Line.Hook = {3, -5};
    Ann().Line.Velocity = {0, -1.2f}; // as if the client had reported a sinking hook
    const FishConfig& goldfish = *Tables.FishDB().GetConfig("fishGoldfish");
    TestRoom->SpawnFish({.Species = &goldfish, .LeavesAt = 1e18, .Position = {3, -8}, .Host = 1});
    Pass(10);
    ASSERT_TRUE(Ann().Line.Fish);
    Say([&](auto& b) { return wire::CreateMessageHookCollected(b, Ann().Hook, Ann().Line.Fish); });
    Pass(0.1);
    int value = Rules.SaleValue(goldfish, 1, TestRoom->Stage());
    EXPECT_GE(Amounts[COINS], 10 * value);
    EXPECT_EQ(Score, value);
}

TEST_F(RoomTest, FishNeededForASharedGoalAppearEquallyOftenOnEveryStage) {
    AnnounceOnly(R"("ID":"activityTogetherSpecies","IsCoop":true,"SpecificFish":true)");
    Rules.SpawnSeconds = 0;
    for (const char* stage : {"gameStageAdventure3", "gameStageAdventure4"}) {
        TestRoom = std::make_unique<Room>(stage, *Tables.GameStageDB().Find(stage), *Data);
        Arrive(1, "ann");
        Pass(0.1); // announces the activity
        int wanted = 0;
        constexpr int FISH = 1300; // number of fish that appear, one at a time, until the activity ends
        for (int i = 0; i < FISH; ++i) {
            std::vector<uint32_t> fishes;
            for (auto& [id, entity] : TestRoom->Entities())
                if (entity.Fish) fishes.push_back(id);
            for (uint32_t fish : fishes) TestRoom->Despawn(fish);
            Pass(0.1);
            for (auto& [id, entity] : TestRoom->Entities())
                wanted += entity.Fish && entity.Fish->Species == TestRoom->WantedSpecies();
        }
        EXPECT_NEAR(float(wanted) / FISH, Rules.WantedFishShare, 0.06f) << stage;
    }
}

// Players call fish with power-ups and good bait. If possible, these fish are weak enough for the player's rod.
// Wherever they appear, they come to the player's hook.
TEST_F(RoomTest, FishCalledByAPowerUpOrBaitComeToTheHookOfThePlayerWhoUsedIt) {
    Client& ann = Ann();
    ann.TutorialStates = Client::ALL_TUTORIALS;
    ann.ViewWidth = 30;
    Rules.SpawnSeconds = 1e6f; // no other fish appear
    auto clear = [&] {
        std::vector<uint32_t> fishes;
        for (auto& [id, entity] : TestRoom->Entities())
            if (entity.Fish) fishes.push_back(id);
        for (uint32_t fish : fishes) TestRoom->Despawn(fish);
    };
    auto expectBite = [&](Rarity called) {
        for (auto& [id, entity] : TestRoom->Entities()) {
            if (!entity.Fish) continue;
            EXPECT_EQ(entity.Fish->Species->Rarity, called);
            EXPECT_LE(entity.Fish->HitPoints, TestRoom->AttackOf(ann));
            EXPECT_GT(std::abs(entity.Fish->Position.X), ann.ViewWidth / 2);
        }
        ann.Line.Hook = {3, -5};
        Pass(15);
        ASSERT_TRUE(ann.Line.Fish);
        EXPECT_EQ(TestRoom->Find(ann.Line.Fish)->Fish->HitPoints, 0);
    };

    clear();
    Pass(0.1); // lets one last fish appear by itself
    clear();
    ann.Profile.Exchange({}, GoodsItem(GoodsType::PowerUp, CRC::CRC16("powerSpawnShoal"), 1));
    Say([](auto& b) { return wire::CreateMessagePowerUpUse(b, CRC::CRC16("powerSpawnShoal")); });
    EXPECT_EQ(Received[Type::FishSpawn], 10);
    Say([&](auto& b) { return wire::CreateMessageLineCast(b, ann.Boat, 1); }); // with the basic bait
    expectBite(Rarity::Rare);

    // The other fish that the power-up has called are still here. They bite before all other fish, even if those are
    // closer.
    Say([&](auto& b) { return wire::CreateMessageLineBroken(b, ann.Hook); });
    for (auto& [id, entity] : TestRoom->Entities())
        if (entity.Fish) entity.Fish->Position = {11, -5};
    Fish common{.Species = Tables.FishDB().GetConfig("fishGoldfish"), .LeavesAt = 1e18, .Position = {3, -5}};
    for (int i = 0; i < 9; ++i) TestRoom->SpawnFish(common);
    Say([&](auto& b) { return wire::CreateMessageLineCast(b, ann.Boat, 1); });
    ann.Line.Hook = {3, -5};
    Pass(15);
    ASSERT_TRUE(ann.Line.Fish);
    EXPECT_EQ(TestRoom->Find(ann.Line.Fish)->Fish->Species->Rarity, Rarity::Rare);

    Say([&](auto& b) { return wire::CreateMessageLineBroken(b, ann.Hook); });
    clear();
    uint16_t crown = CRC::CRC16("baitCrown");
    int rod = TestRoom->AttackOf(ann);
    for (auto& bait : Rules.Baits) bait.CallChance = 1;
    ann.Profile.Exchange({}, GoodsItem(GoodsType::Bait, crown, 1));
    Say([&](auto& b) { return wire::CreateMessageBaitEquip(b, crown); });
    Pass(0.1);
    EXPECT_EQ(Power, rod + Tables.BaitDB().GetConfigByHashedId(crown)->Boost);
    Say([&](auto& b) { return wire::CreateMessageLineCast(b, ann.Boat, 1); });
    ann.Line.Hook = {3, -5};
    Pass(0.1);
    EXPECT_EQ(Received[Type::FishSpawn], 1);
    // A broken line on an unknown hook makes the server undo the cast, but not after the bait has called a fish.
    Say([&](auto& b) { return wire::CreateMessageLineBroken(b, ann.Hook + 1); });
    EXPECT_EQ(ann.Profile.Amount(GoodsType::Bait, crown), 0);
    expectBite(Rarity::Legendary); // although no legendary fish live on this stage
    Say([&](auto& b) { return wire::CreateMessageLineBroken(b, ann.Hook); });
    Pass(0.1);
    EXPECT_EQ(Power, rod); // no boost, as the last bait is used up
}

// A player who visits a friend on a later stage may have a rod that is too weak for all fish there. A power-up that
// calls fish must still make fish of normal size appear.
TEST_F(RoomTest, APowerUpCallsFishEvenIfThePlayersRodIsTooWeakForThem) {
    TestRoom = std::make_unique<Room>("far", *Tables.GameStageDB().Find("gameStageAdventure8"), *Data);
    Arrive(1, "ann").Profile.Exchange({}, GoodsItem(GoodsType::PowerUp, CRC::CRC16("powerSpawnShoal"), 1));
    int before = CountFish(Rarity(99));
    Say([](auto& b) { return wire::CreateMessagePowerUpUse(b, CRC::CRC16("powerSpawnShoal")); });
    EXPECT_EQ(CountFish(Rarity(99)), before + 10);
    for (auto& [id, entity] : TestRoom->Entities())
        if (entity.Fish) EXPECT_GE(entity.Fish->Scale, FishUtil::FishScaleMin);
}

// The line breaks at such a bite, which shows the player that the rod is too weak.
TEST_F(RoomTest, FishThatAreTooStrongForThePlayersRodBiteAfterAWhileUntilTheyAreWeakEnough) {
    TestRoom = std::make_unique<Room>("far", *Tables.GameStageDB().Find("gameStageAdventure8"), *Data);
    Client& ann = Arrive(1, "ann");
    ann.TutorialStates = Client::ALL_TUTORIALS;
    Rules.SpawnSeconds = 1e6f;
    uint32_t first = 0;
    auto removeOthers = [&] { // they could be nearer to the next hook, and bite first
        std::vector<uint32_t> others;
        for (auto& [id, entity] : TestRoom->Entities())
            if (entity.Fish && id != first) others.push_back(id);
        for (uint32_t id : others) TestRoom->Despawn(id);
    };
    for (int strength = 1000; strength > 0;) {
        Say([&](auto& b) { return wire::CreateMessageLineCast(b, ann.Boat, 1); });
        ann.Line.Hook = {3, -5};
        for (double left = first ? 5 : 20; left > 0 && !ann.Line.Fish; left -= FishSchool::TICK) Pass(FishSchool::TICK);
        ASSERT_TRUE(ann.Line.Fish);
        if (!first) {
            first = ann.Line.Fish;
            removeOthers();
            Pass(FishSchool::TICK); // one more fish appears, and then no others
            removeOthers();
        }
        EXPECT_EQ(ann.Line.Fish, first);
        TestRoom->Entities().at(first).Fish->LeavesAt = 0; // even so, it stays for a while after its escape
        EXPECT_LT(TestRoom->Find(first)->Fish->HitPoints, strength);
        strength = TestRoom->Find(first)->Fish->HitPoints;
        Say([&](auto& b) { return wire::CreateMessageLineBroken(b, ann.Hook); });
    }
}

TEST_F(RoomTest, FriendsArriveNextToEachOther) {
    Client& dan = Arrive(2, "dan");
    for (uint64_t id : {3, 4, 5}) Arrive(id, std::to_string(id).c_str()).IsSimulated = true; // these make way
    Kept.Change("INSERT INTO friends (uid, friend, is_chosen) VALUES ('eve', 'dan', 1), ('eve', 'ann', 0)");
    float start = TestRoom->BoatPosition(dan).X;
    EXPECT_NEAR(TestRoom->BoatPosition(Arrive(6, "eve")).X, start, 5.5); // an upright phone shows both boats
}

TEST_F(RoomTest, FishAppearEvenIfPlayersCanSeeTheWholeSea) {
    for (uint64_t id : {2, 3, 4, 5}) {
        Client& watcher = Arrive(id, std::to_string(id).c_str());
        watcher.CameraX = 40 * float(id) - 140;
        watcher.ViewWidth = 38;
        watcher.LastHeard = 1e18;
    }
    Pass(300);
    auto isNear = [](auto& entity) { return entity.second.Fish && std::abs(entity.second.Fish->Position.X) < 20; };
    EXPECT_GT(std::ranges::count_if(TestRoom->Entities(), isNear), 3);
}

TEST_F(RoomTest, FishThatFollowAHookStayBelowTheSurface) {
    Client& ann = Ann();
    ann.TutorialStates = Client::ALL_TUTORIALS;
    float highest = -100, nearest = 100;
    for (int tick = 0; tick < 3000; ++tick) { // moves the hook, so that no fish ever reaches it
        ann.Line.IsOut = true;
        ann.Line.Hook = {tick % 2 ? 4.f : -4.f, -0.1f};
        Pass(FishSchool::TICK);
        for (auto& [id, entity] : TestRoom->Entities()) {
            if (!entity.Fish) continue;
            const FishCollisionConfig& outline = *Tables.FishCollisionsDB().GetConfig(entity.Fish->Species->Id);
            float half = outline.CollisionSize.Y / 2 * FishUtil::DrawnScale(entity.Fish->Scale);
            highest = std::max(highest, entity.Fish->Position.Y + half);
            if (entity.Fish->Angler) nearest = std::min(nearest, -entity.Fish->Position.Y);
        }
    }
    EXPECT_LT(nearest, 3) << "No fish has followed the hook upwards";
    EXPECT_LT(highest, 0);
}

TEST_F(RoomTest, ACalledFishThatCannotReachAShallowHookLeavesItToOthers) {
    Client& ann = Ann();
    ann.TutorialStates = Client::ALL_TUTORIALS;
    const FishConfig* goldfish = Tables.FishDB().GetConfig("fishGoldfish");
    TestRoom->SpawnFish({.Species = goldfish, .LeavesAt = 1e18, .LeastDepth = 2, .Position = {3, -3}, .Host = 1});
    for (int i = 0; i < 3; ++i)
        TestRoom->SpawnFish({.Species = goldfish, .LeavesAt = 1e18, .Snout = 0.5f, .Position = {5, -2}});
    Say([&](auto& b) { return wire::CreateMessageLineCast(b, ann.Boat, 1); });
    ann.Line.Hook = {3, -0.5f};
    Pass(30);
    EXPECT_TRUE(ann.Line.Fish);
}

TEST_F(RoomTest, FishCalledByAPowerUpIgnoreTheHooksOfPlayersWhoDidNotUseIt) {
    Client& ben = Arrive(2, "ben");
    ben.TutorialStates = Client::ALL_TUTORIALS;
    Rules.SpawnSeconds = 1e6f;    // no other fish appear
    for (int i = 0; i < 2; ++i) { // twice, because one more fish appears during the first Pass()
        for (auto& [id, entity] : std::map(TestRoom->Entities()))
            if (entity.Fish) TestRoom->Despawn(id);
        Pass(0.1);
    }
    Ann().Profile.Exchange({}, GoodsItem(GoodsType::PowerUp, CRC::CRC16("powerSpawnShoal"), 1));
    Say([](auto& b) { return wire::CreateMessagePowerUpUse(b, CRC::CRC16("powerSpawnShoal")); });
    for (auto& [id, entity] : TestRoom->Entities())
        if (entity.Fish) entity.Fish->Position = entity.Fish->Goal = {3, -5};
    TestRoom->Leave(1);
    Arrive(3, "ann"); // rejoins with another client id
    ben.Line.IsOut = true;
    ben.Line.Hook = {3, -5};
    for (bool isHere : {true, false}) {
        if (!isHere) TestRoom->Leave(3); // this time, the player who called the fish stays away
        for (int i = 0; i < 150; ++i) {
            Clock::Turn(FishSchool::TICK);
            ben.LastHeard = Clock::Seconds();
            TestRoom->Tick();
        }
        EXPECT_NE(bool(ben.Line.Fish), isHere);
    }
}

TEST_F(RoomTest, FishCalledForPlayersWhoHaveLeftDoNotFillTheSea) {
    uint16_t shoal = CRC::CRC16("powerSpawnShoal");
    Arrive(2, "ben").Profile.Exchange({}, GoodsItem(GoodsType::PowerUp, shoal, 30));
    ByteWriter frame;
    for (int i = 0; i < 30; ++i) WriteTable(frame, [&](auto& b) { return wire::CreateMessagePowerUpUse(b, shoal); });
    frame.WriteByte(255);
    TestRoom->Receive(2, frame.Take());
    EXPECT_GE(CountFish(Rarity(99)), 300);
    TestRoom->Leave(2);
    Pass(3);
    Arrive(3, "ben"); // was only disconnected for a moment
    Pass(0.1);
    EXPECT_GE(CountFish(Rarity(99)), 300);
    TestRoom->Leave(3);
    Pass(11);
    EXPECT_LE(CountFish(Rarity(99)), 2 * TestRoom->Stage().MaxFishSpawned + 1);
}

TEST_F(RoomTest, OthersCannotFillASlowConnectionWithPositions) {
    Ann().IsBehind = [] { return true; };
    std::vector<wire::SyncEntityState> states(100, {Arrive(2, "ben").Boat, 0, {}, 0});
    ByteWriter frame;
    WriteTable(frame, [&](auto& b) { return wire::CreateMessageSyncEntities(b, b.CreateVectorOfStructs(states)); });
    frame.WriteByte(255);
    TestRoom->Receive(2, frame.Take());
    Pass(0.1);
    EXPECT_EQ(Received[Type::SyncEntities], 1);
}

TEST_F(RoomTest, EachRewardForACompleteFishCollectionIsPaidOnlyOnce) {
    auto redeem = [&] {
        Say([](auto& b) { return wire::CreateMessageCollectionRedeemRequest(b, 0, uint8_t(Rarity::Common)); });
        return Received[Type::CollectionRedeemReply];
    };
    std::vector<uint16_t> species;
    for (const FishConfig& fish : Tables.FishDB().GetConfigs())
        if (fish.WorldId == "world1" && fish.Rarity == Rarity::Common) species.push_back(fish.HashedId());
    for (uint16_t id : species) {
        EXPECT_EQ(redeem(), 0) << "The collection pays before this species is caught: " << id;
        Ann().Profile.ChangeFish({id, 1.3f, 1, 0}); // grade C
    }
    EXPECT_EQ(redeem(), 1); // for grade D
    EXPECT_EQ(redeem(), 1); // for grade C
    EXPECT_EQ(redeem(), 0);
    EXPECT_EQ(Ann().Profile.Amount(GoodsType::Loot, uint16_t(LootID::Cash)), 1 + 2);
    for (uint16_t id : species) Ann().Profile.ChangeFish({id, FishUtil::FishScaleMax, 1, 0});
    for (int paid : {1, 1, 1, 0}) EXPECT_EQ(redeem(), paid); // for grades B, A and S, and then no more
}

TEST_F(RoomTest, EachPurchaseIsPaidForOnce) {
    auto buy = [&](const std::string& product) {
        // The client has already applied the purchase. So the server must send the correct amounts, even if it refuses.
        // Forget the amounts that it sent earlier.
        Amounts.clear();
        Say([&](auto& b) { return wire::CreateMessageProductBuyRequest(b, CRC::CRC16(product)); });
        return Received[Type::ProductBuyReply];
    };
    auto coins = [&] { return Ann().Profile.Amount(GoodsType::Loot, uint16_t(LootID::Coin)); };
    auto price = [&](const char* product) { return Tables.ProductDB().GetConfig(product)->Cost.Amount; };
    int kit = price("productKitUncommon1");
    uint16_t squid = CRC::CRC16("baitSquid");
    Ann().Profile.Exchange({}, GoodsItem(LootItem{LootID::Coin, 10}));
    EXPECT_EQ(buy("productBaitSquid"), 0);
    EXPECT_EQ(Amounts, (std::map<std::pair<GoodsType, uint16_t>, int>{{COINS, 10}, {{GoodsType::Bait, squid}, 0}}));
    Ann().Profile.Exchange({}, GoodsItem(LootItem{LootID::Coin, price("productBaitSquid") + 2 * kit}));
    EXPECT_EQ(buy("productBaitSquid"), 1);
    EXPECT_EQ(buy("productAdWatchShrimp"), 0); // can only be paid for with an ad
    EXPECT_EQ(std::pair(coins(), Ann().Profile.Amount(GoodsType::Bait, squid)), std::pair(10 + 2 * kit, 10));

    // The daily offers stay the same for the whole day, and each can be bought once.
    auto offers = [&] {
        Say([](auto& b) { return wire::CreateMessageProductKitOffersRequest(b); });
        std::string kits;
        for (auto& row : Kept.Select("SELECT kit FROM kit_offers WHERE uid = 'ann' ORDER BY kit"))
            kits += row.Text(0) + " ";
        return kits;
    };
    EXPECT_EQ(buy("productKitUncommon1"), 0);
    std::string today = offers();
    EXPECT_EQ(std::ranges::count(today, ' '), 6);
    EXPECT_EQ(offers(), today);
    size_t owned = Ann().Profile.Kits().size();
    Kept.Change("UPDATE kits SET effects = '1:1' WHERE uid = ''"); // as if an update had removed the old effects
    EXPECT_EQ(buy("productKitUncommon1"), 1);
    for (auto& [id, piece] : Ann().Profile.Kits())
        EXPECT_TRUE(Tables.EffectDB().GetConfigByHashedID(piece.Effects.at(0).HashedID));
    EXPECT_EQ(buy("productKitUncommon1"), 0);
    EXPECT_EQ(Amounts.at(COINS), 10 + kit);
    EXPECT_EQ(std::pair(coins(), Ann().Profile.Kits().size()), std::pair(10 + kit, owned + 1));
}

// While the server handles one player's requests, all others have to wait.
TEST_F(RoomTest, AnswersManyUnaffordablePurchasesQuickly) {
    // Many kits that are on offer to other players must not slow down the purchases.
    Kept.Change("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100000) "
                "INSERT INTO kits (uid, gear, effects, attributes) SELECT '', 1, '', 0 FROM n");
    Say([](auto& b) { return wire::CreateMessageProductKitOffersRequest(b); });
    Received.clear();
    ByteWriter frame;
    for (int i = 0; i < 50; ++i) {
        WriteTable(frame, [](auto& b) { return wire::CreateMessageProductKitOffersRequest(b); });
        WriteTable(frame,
                   [](auto& b) { return wire::CreateMessageProductBuyRequest(b, CRC::CRC16("productKitLegendary")); });
    }
    frame.WriteByte(255);
    std::clock_t before = std::clock();
    TestRoom->Receive(1, frame.Take());
    EXPECT_LT(std::clock() - before, CLOCKS_PER_SEC / 4);
    EXPECT_EQ(Received[Type::ProductKitOffersReply], 1);
}

TEST_F(RoomTest, ChestsUnlockOneByOneAndOpenOnce) {
    ChestSlots& chests = Ann().Chests;
    auto act = [&](int slot, SlotAction action) {
        Say([&](auto& b) { return wire::CreateMessageChestSlotActionRequest(b, uint8_t(slot), uint8_t(action)); });
        return Received[Type::ChestOpenReply];
    };
    auto statuses = [&] {
        std::string text;
        for (const SlotState& slot : chests.Slots()) text += std::to_string(int(slot.Status));
        return text;
    };
    for (const char* chest : {"chestEpic", "chestRare", "chestRare", "chestEpic"}) chests.Add(CRC::CRC16(chest));
    act(1, SlotAction::Unlock);
    act(2, SlotAction::Unlock); // refused: another chest is unlocking
    act(2, SlotAction::Queue);  // refused: only for players with the pass
    EXPECT_EQ(statuses(), "1311");
    EXPECT_EQ(act(1, SlotAction::Open), 0); // refused: it costs cash
    Ann().Profile.Exchange({}, GoodsItem(GoodsType::License, uint16_t(LicenseID::AdventureVIP), 1));
    Ann().Profile.Exchange({}, GoodsItem(LootItem{LootID::Cash, 5}));
    for (int slot : {3, 2}) act(slot, SlotAction::Queue); // only the last one stays queued
    EXPECT_EQ(statuses(), "1321");
    EXPECT_EQ(act(1, SlotAction::Open), 1);
    EXPECT_EQ(statuses(), "1031"); // the queued chest now unlocks
    // Opening this chest a quarter of an hour early has cost 4 cash.
    EXPECT_EQ(Ann().Profile.Amount(GoodsType::Loot, uint16_t(LootID::Cash)), 5 - 4);
    EXPECT_EQ(act(1, SlotAction::Open), 0);
    Ann().Profile.Exchange({}, GoodsItem(GoodsType::Chest, CRC::CRC16("chestEpic"), 3));
    for (int slot : {2, 3}) // an ad can open the rare chest in slot 2, but not the epic one in slot 3
        Say([&](auto& b) {
            return wire::CreateMessageAdRewardOpenSlotRequest(b, CRC::CRC16("adPlacementSkipChestTimer"),
                                                              uint8_t(slot));
        });
    EXPECT_EQ(statuses(), "1141");
    EXPECT_EQ(act(2, SlotAction::Open), 1); // free, as it is ready
    EXPECT_EQ(statuses(), "1111");          // a waiting chest has taken the slot
    auto waiting = [&] { return Ann().Profile.Amount(GoodsType::Chest, CRC::CRC16("chestEpic")); };
    EXPECT_EQ(waiting(), 1);
    for (auto [answer, left] : {std::pair{SlotAction::OpenOverflow, 1}, {SlotAction::DiscardOverflow, 0}}) {
        Ann().Prize = CRC::CRC16("chestEpic");
        EXPECT_EQ(act(0, answer), 0); // there is no cash to open it
        EXPECT_EQ(waiting(), left);
    }
    EXPECT_EQ(act(9, SlotAction::Open), 0);
    EXPECT_EQ(ChestSlots(*Data, "ann").Slots(), chests.Slots());

    act(0, SlotAction::Queue); // starts at once, as no other chest is unlocking

    // Make the chest take longer than its type does, as after an update that has made this type quicker to unlock. The
    // server must correct that.
    Kept.Change("UPDATE chest_slots SET unlock_time = unlock_time + 36000 WHERE slot = 0");
    EXPECT_LE(ChestSlots(*Data, "ann").HoursLeft(0), Tables.ChestDB().GetConfig("chestEpic")->UnlockDurationHours);

    // The second chest begins to unlock when the first one is done, even if the player is away at that time.
    act(1, SlotAction::Queue);
    Kept.Change("UPDATE chest_slots SET unlock_time = ? WHERE slot = 0", {DateTime::UtcNow().UnixSeconds() - 6 * 3600});
    EXPECT_EQ(ChestSlots(*Data, "ann").Slots()[1].Status, SlotStatus::Unlocked);
}

TEST_F(RoomTest, MissionsAndMailsPayOnce) {
    auto redeem = [&] {
        int before = Ann().Profile.Amount(GoodsType::Loot, uint16_t(LootID::Cash));
        Say([](auto& b) {
            return wire::CreateMessageMissionActionRequest(b, CRC::CRC16("missionOpenChest"),
                                                           uint8_t(MissionAction::Redeem));
        });
        return Ann().Profile.Amount(GoodsType::Loot, uint16_t(LootID::Cash)) - before;
    };
    EXPECT_EQ(redeem(), 0);
    Ann().Profile.Exchange({}, GoodsItem(GoodsType::Chest, CRC::CRC16("chestGear"), 1));
    Say([](auto& b) { return wire::CreateMessageChestOpenRequest(b, CRC::CRC16("chestGear")); });
    EXPECT_EQ(redeem(), 1);
    EXPECT_EQ(redeem(), 0);
    TestRoom->Leave(1);
    Arrive(1, "ann");
    EXPECT_EQ(redeem(), 0); // the reward isn't paid again on the next visit

    std::string mail = Kept.Select("SELECT id FROM inbox WHERE uid = 'ann'")[0].Text(0);
    auto open = [&] {
        Say([&](auto& b) { return wire::CreateMessageInboxOpenRequest(b, b.CreateString(mail)); });
        return Ann().Profile.Amount(GoodsType::Bait, CRC::CRC16("baitGlow"));
    };
    EXPECT_EQ(open(), 3);
    EXPECT_EQ(open(), 3);
}

TEST_F(RoomTest, EveryKindOfMissionMakesProgress) {
    TestRoom->Leave(1);
    std::string rows;
    for (int objective = 1; EnumUtil::IsDefined(MissionObjective(objective)); ++objective)
        rows += (rows.empty() ? "" : ",") +
                std::string(R"({"GameModeID":"adventure","Kind":1,"Rating":255,"Tiers":[1],)") + "\"ID\":\"m" +
                std::to_string(objective) + "\",\"Objective\":" + std::to_string(objective) + "}";
    auto replace = [&](const char*, auto& table) {
        if constexpr (std::is_same_v<std::decay_t<decltype(table)>, MissionDatabase>)
            ASSERT_TRUE(FromJson("{\"_missionConfig\":[" + rows + "]}", table));
    };
    Tables.Fields(replace);
    Rules.DailyMissions.clear();
    // At this maximum, catches add no more experience, but missions must still count it.
    constexpr int MOST_XP = 65535;
    Kept.Change("INSERT INTO users (uid, first_login, last_login, xp) VALUES ('bob', '', '', ?)", {MOST_XP});
    Client& bob = Arrive(1, "bob");
    Profile& profile = bob.Profile;
    auto isOpen = [&](const char* id) {
        return std::ranges::count(bob.Missions.Open(), Tables.MissionDB().GetConfig(id)) > 0;
    };
    EXPECT_TRUE(isOpen("m3"));
    EXPECT_FALSE(isOpen("m4")); // needs gear with critical hits

    NetworkKitLoadoutData worn = profile.Loadout();
    NetworkKitData rod = *profile.Kit(worn[GoodsType::Rod]);
    constexpr int ALWAYS = 100; // effect level at which every hit is critical and stuns
    for (const char* effect : {"effectCriticalHit", "effectCritStun"})
        rod.Effects.push_back({CRC::CRC16(effect), ALWAYS});
    uint64_t spare = std::exchange(worn[GoodsType::Rod], profile.AddKit(rod));
    ASSERT_TRUE(isOpen("m4") && profile.Wear(worn));
    profile.Exchange({}, {{LootItem{LootID::Coin, 10000}, GoodsItem(GoodsType::Chest, CRC::CRC16("chestGear"), 1)}});
    Kept.Change("INSERT INTO friends (uid, friend) VALUES ('bob', 'ann')");
    Say([&](auto& b) { return wire::CreateMessageLineCast(b, bob.Boat, 1); });
    // If the client reports a broken line for an unknown hook, the server undoes the cast.
    Say([&](auto& b) { return wire::CreateMessageLineBroken(b, bob.Hook + 1000); });
    for (const char* id : {"m2", "m6"}) EXPECT_EQ(bob.Missions.Of(*Tables.MissionDB().GetConfig(id)).Progress, 0);
    constexpr float RECORD = FishUtil::FishScaleMax; // no catch can beat this size
    for (bool isLanded : {false, true}) {
        // As if Bob had had his hook for a second. Missions don't count a cast if its hook is replaced too soon.
        bob.Line.Since -= 1;
        Say([&](auto& b) { return wire::CreateMessageLineCast(b, bob.Boat, 1); });
        auto fish =
            std::ranges::find_if(TestRoom->Entities(), [](auto& entity) { return entity.second.Fish.has_value(); });
        fish->second.Fish->HitPoints = 1;
        const FishConfig& species = *fish->second.Fish->Species;
        profile.ChangeFish({species.HashedId(), RECORD, 1, 0});
        TestRoom->Bite(bob, fish->second);
        if (isLanded)
            Say([&](auto& b) { return wire::CreateMessageHookCollected(b, bob.Hook, fish->first); });
        else
            Say([&](auto& b) { return wire::CreateMessageLineBroken(b, bob.Hook); });
        EXPECT_EQ(profile.Fish(species.HashedId()).Scale, RECORD);
        auto ranked = Kept.Select("SELECT score FROM scores WHERE uid = 'bob' AND board = ?",
                                  {LeaderboardID::Of(REALM, "adventure", species.Id)});
        EXPECT_EQ(ranked.empty() ? 0 : ranked[0].Number(0), isLanded ? FishUtil::GetFishScore(RECORD) : 0);
    }
    for (auto [action, kit] : {std::pair{KitAction::Upgrade, spare}, {KitAction::Sell, spare}})
        Say([&](auto& b) { return wire::CreateMessageKitActionRequest(b, uint8_t(action), kit); });
    Say([](auto& b) { return wire::CreateMessageChestOpenRequest(b, CRC::CRC16("chestGear")); });
    for (const MissionConfig& mission : Tables.MissionDB().GetConfigs())
        EXPECT_GT(bob.Missions.Of(mission).Progress, 0) << "No action counts for the mission " << mission.ID;
}

TEST_F(RoomTest, MissionsOnlyAskForFishThatLiveOnTheStage) {
    // From this level on, some missions ask for epic fish.
    const int LEVEL_10 = Tables.PlayerLevelDB().GetLevelXPNeeded("adventure", 10);
    Kept.Change("INSERT INTO users (uid, first_login, last_login, xp) VALUES ('cat', '', '', ?)", {LEVEL_10});
    Profile cat(*Data, "cat");
    std::map<std::string, int> drawn; // missions for epic fish, by stage
    for (int day = 1; day <= 100; ++day)
        for (const char* stage : {"gameStageAdventure3", "gameStageAdventure4"}) {
            Kept.Change("DELETE FROM missions WHERE uid = 'cat'");
            MissionTracker tracker(*Data, cat, "cat", *Tables.GameStageDB().Find(stage), day);
            drawn[stage] += int(std::ranges::count(tracker.Open(), "missionDailyCatchEpic2", &MissionConfig::ID));
        }
    EXPECT_EQ(drawn["gameStageAdventure3"], 0);
    EXPECT_GT(drawn["gameStageAdventure4"], 0);
}

TEST_F(RoomTest, EachDayBringsNewMissions) {
    auto today = [&] {
        MissionTracker::Missions daily = Ann().Missions.Open();
        std::erase_if(daily, [](auto* mission) { return mission->Kind != MissionKind::Daily; });
        return daily;
    };
    int64_t day = DateTime::UtcNow().UnixSeconds() / 86400;
    std::set<const MissionConfig*> seen;
    for (int i = 0; i < 30; ++i) {
        MissionTracker::Missions before = today();
        ASSERT_EQ(before.size(), 3u);
        EXPECT_NE(before[0]->Objective, before[1]->Objective);
        MissionTracker::Missions changed = Ann().Missions.BeginDay(++day);
        EXPECT_EQ(changed.size(), 6u);
        for (const MissionConfig* mission : before) {
            EXPECT_EQ(Ann().Missions.Of(*mission).Redeemed, 1); // nothing to claim any more
            EXPECT_EQ(std::ranges::count(today(), mission), 0);
            EXPECT_TRUE(mission->ID.ends_with("1")) << "This mission is not for the first levels: " << mission->ID;
            seen.insert(mission);
        }
    }
    EXPECT_GE(seen.size(), 12u);
    MissionTracker again(*Data, Ann().Profile, "ann", TestRoom->Stage(), day); // as if the player had joined again
    for (const MissionConfig* mission : today()) EXPECT_EQ(std::ranges::count(again.Open(), mission), 1);
}

TEST_F(RoomTest, DailyRewardsGrowForSevenDaysInARowAndThenStayTheSame) {
    for (int count : {0, 1})
        // The first day already counts towards the streak.
        EXPECT_EQ(Kept.Select("SELECT streak, days FROM check_ins WHERE uid = 'ann'")[0].Number(count), 1);
    auto gifts = [&] { return Ann().Profile.Amount(GoodsType::Chest, CRC::CRC16("chestGift")); };
    constexpr LootItem TEN_CASH{LootID::Cash, 10};
    for (auto [daysAgo, streak, reward] : {std::tuple{1, 2, LootItem{LootID::Coin, 400}},
                                           {1, 6, TEN_CASH},
                                           {1, 7, TEN_CASH},
                                           {1, 40, TEN_CASH},
                                           {2, 7, {LootID::Coin, 200}},
                                           {0, 6, {LootID::Cash, 0}}}) {
        int given = gifts();
        // The 3rd check-in brings a gift.
        Kept.Change("UPDATE check_ins SET day = ?, streak = ?, days = 2 WHERE uid = 'ann'",
                    {DateTime::UtcNow().UnixSeconds() / 86400 - daysAgo, streak});
        auto owned = [&, loot = uint16_t(reward.Id)] { return Ann().Profile.Amount(GoodsType::Loot, loot); };
        int before = owned();
        TestRoom->Leave(1);
        Arrive(1, "ann");
        EXPECT_EQ(owned() - before, reward.Amount) << "Previous streak: " << streak;
        EXPECT_EQ(gifts() - given, daysAgo ? 1 : 0) << "Previous streak: " << streak;
    }
}

TEST_F(RoomTest, VisitorsOfTheTutorialCanStillCompleteItsMission) {
    auto* tutorial = Tables.GameStageDB().GetGameStageConfig(GameStageDatabase::TutorialGameStageID);
    auto missions = [&] { return Client(*Data, *tutorial, "ann", true).Missions.Open().size(); };
    EXPECT_EQ(missions(), 1);
    Kept.Change("INSERT INTO missions (uid, mission, day, redeemed, progress) VALUES ('ann', ?, 0, 1, 3)",
                {CRC::CRC16(MissionDatabase::TutorialMissionId)});
    EXPECT_EQ(missions(), 0); // a completed mission would take the client to the next stage
}

TEST_F(RoomTest, TheWeatherChangesAsForecast) {
    struct {
        int Now, Next, Later;
        int64_t NextTime, LaterTime;
    } weather{};
    Ann().Send = [&](std::vector<uint8_t> frame) {
        ByteReader reader(frame);
        for (uint8_t type; (type = reader.ReadByte()) != 255;)
            if (Type(type) == Type::MeteoStatusUpdate) {
                auto& update = ReadTable<wire::MessageMeteoStatusUpdate>(reader);
                weather = {update.meteo_status(), update.upcoming_meteo1(), update.upcoming_meteo2(),
                           update.upcoming_meteo1_start_time(), update.upcoming_meteo2_start_time()};
            } else {
                reader.ReadBody();
            }
    };
    Pass(FishSchool::TICK);                 // the first tick sends the weather
    for (int hour = 0; hour < 25; ++hour) { // enough for rain and a storm
        ASSERT_TRUE(weather.NextTime);
        auto before = weather;
        Clock::Turn(double(before.NextTime - DateTime::UtcNow().UnixSeconds()) - 2);
        Pass(FishSchool::TICK);
        EXPECT_EQ(weather.Now, before.Now) << "The weather changes before the forecast time";
        Pass(2);
        EXPECT_EQ(weather.Now, before.Next);
        EXPECT_EQ(weather.Next, before.Later);
        EXPECT_EQ(weather.NextTime, before.LaterTime);
    }
}

TEST_F(RoomTest, PlayingPastMidnightBringsTheNewDaysReward) {
    for (int day : {1, 2, 2}) { // the clock starts at noon, and 13 hours later the next day has begun
        auto kept = Kept.Select("SELECT streak, days FROM check_ins WHERE uid = 'ann'");
        EXPECT_EQ(std::pair(kept[0].Number(0), kept[0].Number(1)), std::pair(int64_t(day), int64_t(day)));
        EXPECT_EQ(Received[Type::CheckInUpdate], day - 1);
        Clock::Turn(day == 1 ? 13 * 3600 : 3600);
        Ann().LastHeard = Clock::Seconds();
        TestRoom->Tick();
    }
}

TEST_F(RoomTest, ADailyRewardThatCannotBeStoredIsGivenLater) {
    int cash = Ann().Profile.Amount(GoodsType::Loot, uint16_t(LootID::Cash));
    Kept.Change("CREATE TRIGGER is_full BEFORE INSERT ON goods BEGIN SELECT RAISE(ABORT, 'full'); END");
    Clock::Turn(13 * 3600);
    Ann().LastHeard = Clock::Seconds();
    EXPECT_THROW(TestRoom->Tick(), StoreError);
    Kept.Change("DROP TRIGGER is_full");
    TestRoom->Leave(1);
    EXPECT_EQ(Arrive(1, "ann").Profile.Amount(GoodsType::Loot, uint16_t(LootID::Cash)), cash + 4);
}

TEST_F(RoomTest, ReachingTheRequiredLevelGivesThePlayerTheVIPPass) {
    int needed = Tables.PlayerLevelDB().GetLevelXPNeeded("adventure", Rules.PassLevel);
    Kept.Change("INSERT INTO users (uid, first_login, last_login, xp) VALUES ('cat', '', '', ?)", {needed - 1});
    auto arrive = [&] {
        TestRoom->Leave(2);
        Arrive(2, "cat");
        return TestRoom->Clients().at(2)->Profile.IsVIP("adventure");
    };
    EXPECT_FALSE(arrive());
    Kept.Change("UPDATE users SET xp = ? WHERE uid = 'cat'", {needed});
    EXPECT_TRUE(arrive());
    int shrimp = TestRoom->Clients().at(2)->Profile.Amount(GoodsType::Bait, CRC::CRC16("baitShrimp"));
    EXPECT_EQ(shrimp, 20 + 20); // 20 shrimps from the first visit, and 20 that came with the pass
    EXPECT_TRUE(arrive());
    EXPECT_EQ(TestRoom->Clients().at(2)->Profile.Amount(GoodsType::Bait, CRC::CRC16("baitShrimp")), shrimp);

    // Catches in the tutorial never lead to the level that brings the pass, because the pass has no effect there.
    // Players who have that level and visit a friend in the tutorial don't reach the next level there, either. The rest
    // of the experience is added in the adventure.
    Profile dan(*Data, "dan");
    for (int last : {Rules.PassLevel - 1, Rules.PassLevel}) {
        for (int fish = 0; fish < 5; ++fish) dan.AddXp(needed, "tutorial");
        EXPECT_EQ(Tables.PlayerLevelDB().GetLevel("tutorial", dan.Xp()), last);
        EXPECT_GT(dan.AddXp(6, "adventure"), 6);
    }
}

TEST_F(RoomTest, ASharedGoalForOneSpeciesDoesNotCountOtherFish) {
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

    Activity contest{.Config = kinds.Find("activityMostCoins"), .Start = now - 5, .End = now + 5, .Winners = 3};
    for (const char* uid : {"ann", "ben", "cat", "dan"}) contest.Count(uid, sardine, 1.2f, 10 + uid[0]);
    contest.Count("ann", goldfish, 1.2f, 500);
    EXPECT_EQ(contest.Ranking[0].UID, "ann");
    EXPECT_TRUE(contest.Pays("ann") && contest.Pays("dan") && contest.Pays("cat") && !contest.Pays("ben"));
    contest.End = now;
    EXPECT_FALSE(contest.Count("ben", sardine, 1.2f, 999));

    // Players who join later ask for the current activity.
    Rules.QuickActivityAnnounceSeconds = 0;
    Rules.QuickActivityRunSeconds = 1;
    TestRoom->Tick();
    Say([](auto& b) { return wire::CreateMessageActivityRequest(b); });
    EXPECT_EQ(Received[Type::ActivityUpdate], 1);
}

TEST_F(RoomTest, IdlePlayersDoNotIncreaseTheNumberOfFishNeededForASharedGoal) {
    AnnounceOnly(R"("IsCoop":true,"TargetAmountPlayerMult":11)");
    Rules.QuickActivities = Rules.ActivityAnnounceSeconds = Rules.ActivityRestSeconds = 0;
    Rules.QuickActivityAnnounceSeconds = Rules.QuickActivityRestSeconds = 0;
    Rules.ActivityRunSeconds = Rules.QuickActivityRunSeconds = 1; // seconds in which an average player lands 12.5 fish
    Rules.QuickFishTarget = 1;
    Clock::Turn(100);
    for (bool hasLanded : {true, false}) {
        TestRoom = std::make_unique<Room>("room", TestRoom->Stage(), *Data);
        for (uint64_t id : {1, 2, 3}) Arrive(id, "idle");
        Client& simulated = Arrive(4, "simulated");
        simulated.IsSimulated = true;
        simulated.Landed = 13; // what an average player lands during one activity
        if (hasLanded) Ann().Landed = 13;
        int goal = 0;
        Ann().Send = [&](std::vector<uint8_t> frame) {
            ByteReader reader(frame);
            for (uint8_t type; (type = reader.ReadByte()) != 255;)
                if (Type(type) == Type::ActivityUpdate)
                    goal = ReadTable<wire::MessageActivityUpdate>(reader).target_amount();
                else
                    reader.ReadBody();
        };
        TestRoom->Tick();
        EXPECT_EQ(goal, 22);       // 11 for the simulated player, and 11 for all real players together
        Rules.QuickActivities = 2; // the next activity is a quick one, as in a new room
        simulated.Landed = 13;
        Clock::Turn(1);
        TestRoom->Tick();
        EXPECT_EQ(goal, 22);
        Rules.QuickActivities = 0;
    }
}

TEST_F(RoomTest, TheNextSharedGoalRequiresMoreFishIfPlayersCatchFishFaster) {
    AnnounceOnly(R"("IsCoop":true,"TargetAmountPlayerMult":11)");
    Rules.QuickActivities = 0;
    Rules.ActivityRunSeconds = 1; // seconds in which an average player lands 12.5 fish
    for (auto [landed, goal] : {std::pair{0, 2}, {25, 19}, {50, 41}}) {
        TestRoom = std::make_unique<Room>("room", TestRoom->Stage(), *Data);
        int told = 0;
        Arrive(1, "ann").Send = [&](std::vector<uint8_t> frame) {
            ByteReader reader(frame);
            for (uint8_t type; (type = reader.ReadByte()) != 255;)
                if (Type(type) == Type::ActivityUpdate)
                    told = ReadTable<wire::MessageActivityUpdate>(reader).target_amount();
                else
                    reader.ReadBody();
        };
        for (uint64_t id : {2, 3, 4, 5}) Arrive(id, "friend").LandedAt = Clock::Seconds();
        Ann().Landed = landed;
        Clock::Turn(1);
        TestRoom->Tick();
        EXPECT_EQ(told, goal);
    }
}

TEST_F(RoomTest, PlayersWhoCanAffordABetterRodSoonHookAFishThatRequiresOne) {
    constexpr int LEVEL_5 = 30; // experience that this level needs
    Kept.Change("INSERT INTO users (uid, first_login, last_login, xp) VALUES ('cat', '', '', ?)", {LEVEL_5});
    for (const char* bait : {"baitWorld0", "baitShrimp"}) {
        TestRoom = std::make_unique<Room>("room", TestRoom->Stage(), *Data);
        Arrive(1, "cat").CompleteTutorial(int(TutorialID::ReelIn));
        Ann().Profile.Exchange({}, GoodsItem(LootItem{LootID::Coin, 100}));
        Say([&](auto& b) { return wire::CreateMessageBaitEquip(b, CRC::CRC16(bait)); });
        int left = 0;                                         // hit points that the fish has left after the bite
        for (uint16_t cast = 1; cast <= 5 && !left; ++cast) { // other fish may bite first
            Say([&](auto& b) { return wire::CreateMessageLineCast(b, Ann().Boat, 1); });
            Vec2 place{TestRoom->BoatPosition(Ann()).X + 6, -5};
            std::vector<wire::SyncEntityState> hook{{Ann().Hook, cast, ToNet(place), 0}};
            Say([&](auto& b) { return wire::CreateMessageSyncEntities(b, b.CreateVectorOfStructs(hook)); });
            for (int seconds = 0; seconds < 60 && !Ann().Line.Fish; ++seconds) Pass(1);
            ASSERT_TRUE(Ann().Line.Fish);
            left = TestRoom->Find(Ann().Line.Fish)->Fish->HitPoints;
            TestRoom->Despawn(Ann().Line.Fish);
            Say([&](auto& b) { return wire::CreateMessageLineBroken(b, Ann().Hook); });
        }
        EXPECT_GT(left, 0) << "All fish that bite on " << bait << " are weak enough for the rod";
    }
}

TEST_F(RoomTest, OnlyOneFishTooStrongForTheRodApproachesAPlayerAtATime) {
    constexpr int LEVEL_5 = 30; // experience that this level needs
    Kept.Change("INSERT INTO users (uid, first_login, last_login, xp) VALUES ('cat', '', '', ?)", {LEVEL_5});
    // Casts, and returns the fish that the server has called to Ann's hook, or 0 if there isn't exactly one.
    auto cast = [&] {
        Say([&](auto& b) { return wire::CreateMessageLineCast(b, Ann().Boat, 1); });
        std::vector<wire::SyncEntityState> hook{{Ann().Hook, 1, ToNet({TestRoom->BoatPosition(Ann()).X + 6, -5}), 0}};
        Say([&](auto& b) { return wire::CreateMessageSyncEntities(b, b.CreateVectorOfStructs(hook)); });
        Pass(0.1);
        std::vector<uint32_t> called;
        for (auto& [id, entity] : TestRoom->Entities())
            if (entity.Fish && entity.Fish->Host) called.push_back(id);
        return called.size() == 1 ? called[0] : 0;
    };
    uint32_t fish = 0;
    for (bool reconnects : {false, true}) {
        TestRoom->Leave(1);
        Arrive(1, "cat").CompleteTutorial(int(TutorialID::ReelIn));
        Ann().Profile.Exchange({}, GoodsItem(LootItem{LootID::Coin, 100}));
        uint32_t before = std::exchange(fish, cast());
        ASSERT_TRUE(fish);
        if (reconnects) EXPECT_EQ(fish, before);
    }
    TestRoom->Despawn(fish); // its time is over
    Say([&](auto& b) { return wire::CreateMessageLineBroken(b, Ann().Hook); });
    EXPECT_TRUE(cast());
}

TEST_F(RoomTest, PlayersCanStillContributeBrieflyAfterASharedGoalIsReached) {
    AnnounceOnly(R"("IsCoop":true,"EndsOnGoal":true,"TargetAmountBase":1)");
    Rules.QuickActivityAnnounceSeconds = 0;
    Rules.QuickActivityRestSeconds = 1000; // so that the next activity doesn't begin yet
    auto goesOn = [&] {
        Say([](auto& b) { return wire::CreateMessageActivityRequest(b); });
        return Received[Type::ActivityUpdate] == 1;
    };
    for (bool leaves : {true, false}) {
        TestRoom = std::make_unique<Room>("room", TestRoom->Stage(), *Data);
        Arrive(1, "ann").Send = [this](std::vector<uint8_t> frame) { Hear(frame); };
        Arrive(2, "ben").LastHeard = Clock::Seconds() + 100;
        Pass(0.1);
        TestRoom->SpawnFish({.Species = Tables.FishDB().GetConfig("fishGoldfish"), .LeavesAt = 1e18});
        TestRoom->Bite(Ann(), TestRoom->Entities().rbegin()->second);
        Say([&](auto& b) { return wire::CreateMessageHookCollected(b, Ann().Hook, Ann().Line.Fish); });
        Pass(50);
        EXPECT_TRUE(goesOn());
        if (leaves) TestRoom->Leave(2);
        Pass(leaves ? 0.1 : 11);
        EXPECT_FALSE(goesOn());
    }
}

TEST_F(RoomTest, AnActivityCanHaveAPrizeOfItsOwn) {
    AnnounceOnly(R"("IsCoop":true,"EndsOnGoal":true,"TargetAmountBase":1,"RewardChestID":"chestEpic")");
    Rules.QuickActivityAnnounceSeconds = 0;
    Pass(0.1);
    TestRoom->SpawnFish({.Species = Tables.FishDB().GetConfig("fishGoldfish"), .LeavesAt = 1e18});
    TestRoom->Bite(Ann(), TestRoom->Entities().rbegin()->second);
    Say([&](auto& b) { return wire::CreateMessageHookCollected(b, Ann().Hook, Ann().Line.Fish); });
    Pass(0.1);
    EXPECT_EQ(Ann().Chests.Slots()[0].ChestHashedID, CRC::CRC16("chestEpic"));
    EXPECT_TRUE(Kept.Select("SELECT * FROM chest_counts").empty()); // the player's next chests come in the usual order
}

TEST_F(RoomTest, ANewLoginIsValidEvenIfTheClockWasSetBack) {
    Router router(Kept);
    for (int i = 0; i < 10; ++i) router.NewSession("ann", "game"); // more sessions than the server keeps
    Kept.Change("UPDATE sessions SET made = made * 2");
    std::string login = "ann:" + router.NewSession("ann", "game");
    EXPECT_EQ(router.UserOf("Basic " + Hashing::Base64(login), "game"), "ann");
}

TEST_F(RoomTest, ChestsOftenHoldTheTypeOfGearThatThePlayerNeedsMost) {
    Profile& profile = Ann().Profile;
    for (GoodsType slot : GEAR_SLOTS) {
        if (slot == GoodsType::Rod) continue;
        NetworkKitData kit = slot == GoodsType::Fisher ? KitLottery::Draw(*Data, slot, Rarity::Common)
                                                       : *profile.Kit(profile.Loadout()[slot]);
        ++kit.Effects[0].Level;
        kit.ID ? profile.ChangeKit(kit) : void(profile.AddKit(kit));
    }
    std::map<GoodsType, int> drawn;
    constexpr int CHESTS = 3000;
    for (int i = 0; i < CHESTS; ++i) {
        NetworkKitData kit = KitLottery::Draw(*Data, profile, *Tables.ChestDB().GetConfig("chestGear"));
        const GearConfig& gear = *Tables.GearDB().GetConfigByHashedId(kit.GearHashedID);
        ++drawn[gear.Type];
        ASSERT_NE(gear.Id, GearDatabase::GetDefaultGearID(gear.Type)) << "A chest contains gear that every player has";
    }
    EXPECT_GT(drawn[GoodsType::Rod], CHESTS / 4);
    EXPECT_GT(drawn[GoodsType::Boat], CHESTS / 15); // but other types still come, too

    // The shop always offers the type of gear that the player needs most, in the lowest rarity that counts at least as
    // much as what the player has.
    auto offers = [&](const char* product) {
        Kept.Change("DELETE FROM kit_offers");
        Say([](auto& b) { return wire::CreateMessageProductKitOffersRequest(b); });
        auto kit = Kept.Select("SELECT gear FROM kits JOIN kit_offers ON kit = kits.id WHERE product = ?",
                               {CRC::CRC16(product)});
        return Tables.GearDB().GetConfigByHashedId(uint16_t(kit[0].Number(0)))->Type;
    };
    EXPECT_EQ(offers("productKitUncommon1"), GoodsType::Rod);
    for (auto& [id, owned] : std::map(profile.Kits())) {
        NetworkKitData kit = owned;
        kit.Effects[0].Level = 6 + (id != profile.Loadout()[GoodsType::Rod]);
        profile.ChangeKit(kit);
    }
    EXPECT_EQ(offers("productKitRare1"), GoodsType::Rod);
}

TEST_F(RoomTest, ANewPlayersFirstChestsAlwaysHoldBetterGear) {
    for (int i = 0; i < 300; ++i) {
        Profile newcomer(*Data, "newcomer" + std::to_string(i));
        for (const std::string& chest : Rules.FirstChests) {
            NetworkKitData kit = KitLottery::Draw(*Data, newcomer, *Tables.ChestDB().GetConfig(chest));
            const GearConfig& gear = *Tables.GearDB().GetConfigByHashedId(kit.GearHashedID);
            int before = newcomer.GearStep(gear.Type);
            newcomer.AddKit(kit);
            ASSERT_GT(newcomer.GearStep(gear.Type), before)
                << "One of the first chests contains " << gear.Id << ", which is no improvement";
        }
    }
}

TEST_F(RoomTest, NewPlayersOwnAllPlayableCharacters) {
    Profile& profile = Ann().Profile;
    auto act = [&](KitAction action, uint64_t kit) {
        Say([&](auto& b) { return wire::CreateMessageKitActionRequest(b, uint8_t(action), kit); });
    };
    EXPECT_EQ(profile.GearCount(), GEAR_SLOTS.size() - 1);
    for (const NetworkKitData* person : profile.Characters())
        for (KitAction action : {KitAction::Sell, KitAction::Upgrade}) act(action, person->ID);
    for (const GearConfig* gear : Tables.GearDB().GetConfigs(GoodsType::Fisher))
        EXPECT_EQ(profile.Owns(*gear), gear->IsCharacter())
            << "New players own all characters, but no costumes: " << gear->Id;
    for (const ChestConfig& chest : Tables.ChestDB().GetConfigs())
        for (int i = 0; i < 300; ++i) {
            uint16_t drawn = KitLottery::Draw(*Data, profile, chest).GearHashedID;
            ASSERT_FALSE(Tables.GearDB().GetConfigByHashedId(drawn)->IsCharacter())
                << "A character was in the chest " << chest.ID;
        }

    // Costumes also strengthen players who don't wear them, and the client is notified at once.
    auto bonus = [&] { return profile.Attribute(FishingAttribute::SellPlus); };
    EXPECT_EQ(bonus(), 2);
    uint64_t frog = profile.AddKit(KitLottery::Draw(*Data, GoodsType::Fisher, Rarity::Uncommon));
    EXPECT_EQ(bonus(), 10);
    for (int i = 0; i < 4; ++i) {
        profile.Exchange({}, GoodsItem(LootItem{LootID::Coin, 100000}));
        act(KitAction::Upgrade, frog);
    }
    EXPECT_EQ(bonus(), 18);
    // One update is for the frog costume. The other is for the characters, which get the costume's effects.
    EXPECT_EQ(Received[Type::KitDataUpdate], 2);
    // The characters also get the second effect of a better costume.
    profile.AddKit(KitLottery::Draw(*Data, GoodsType::Fisher, Rarity::Rare));
    EXPECT_EQ(bonus(), 18);
    EXPECT_GT(profile.Kit(profile.Loadout()[GoodsType::Fisher])->Effects.size(), 1u);

    Client& ben = Arrive(2, "ben");
    Pass(FishSchool::TICK);
    ben.Profile.AddKit(KitLottery::Draw(*Data, GoodsType::Fisher, Rarity::Epic));
    Pass(FishSchool::TICK);
    EXPECT_EQ(Received[Type::KitDataUpdate], 1) << "The other players do not receive the character's new effects";
}

TEST_F(RoomTest, GearWithTheStunEffectAlwaysHasTheCriticalHitEffectToo) {
    int stunning = 0;
    for (int i = 0; i < 60; ++i) {
        NetworkKitData kit = KitLottery::Draw(*Data, GoodsType::Hat, Rarity::Rare);
        auto has = [&](const char* effect) {
            return std::ranges::count(kit.Effects, CRC::CRC16(effect), &NetworkEffectData::HashedID);
        };
        stunning += int(has("effectCritStun"));
        EXPECT_GE(has("effectCriticalHit"), has("effectCritStun"));
    }
    EXPECT_GT(stunning, 0);
}

TEST_F(RoomTest, ALongListOfGearIsSentInSeveralMessages) {
    Profile& profile = Ann().Profile;
    NetworkKitData rod = *profile.Kit(profile.Loadout()[GoodsType::Rod]);
    rod.Effects.resize(3, rod.Effects[0]);
    profile.InTransaction([&] {
        for (int i = 0; i < 2000; ++i) profile.AddKit(rod);
    });
    Say([](auto& b) { return wire::CreateMessageKitInventoryRequest(b, uint8_t(GoodsType::Rod)); });
    EXPECT_EQ(std::pair(Received[Type::KitDataUpdate], Received[Type::KitInventoryUpdate]), std::pair(5, 1));
}

// Everything that all players own and have reached, as stored in the database
std::string StoredPossessions(Store& kept) {
    std::string text;
    for (Query rows : std::initializer_list<Query>{
             "SELECT uid || ' ' || type || ' ' || id || ' ' || amount FROM goods WHERE amount > 0 ORDER BY 1",
             "SELECT uid || ' ' || id || ' ' || gear || ' ' || effects FROM kits WHERE uid > '' ORDER BY 1",
             "SELECT uid || ' ' || multiplier FROM players ORDER BY 1",
             "SELECT uid || ' ' || slot || ' ' || kit FROM worn ORDER BY 1",
             "SELECT uid || ' ' || species || ' ' || count || ' ' || level FROM fish_book ORDER BY 1",
             "SELECT uid || ' ' || mission || ' ' || redeemed || ' ' || progress FROM missions ORDER BY 1",
             "SELECT uid || ' ' || slot || ' ' || status FROM chest_slots WHERE status > 0 ORDER BY 1",
             "SELECT id FROM inbox ORDER BY 1", "SELECT uid || ' ' || xp FROM users ORDER BY 1"})
        for (const Row& row : kept.Select(rows)) text += row.Text(0) + "\n";
    return text;
}

TEST_F(RoomTest, ForgedMessagesGainNothing) {
    Client& ben = Arrive(2, "ben");
    for (const char* uid : {"ann", "ben"})
        Kept.Change("INSERT OR IGNORE INTO users (uid, first_login, last_login) VALUES (?, '', '')", {uid});
    auto hashed = [](const char* id) { return CRC::CRC16(id); };
    auto fish = [&] {
        return std::ranges::find_if(TestRoom->Entities(), [](auto& e) { return e.second.Fish && !e.second.Owner; });
    };
    auto bite = [&](Client& client, int strength) {
        Entity& entity = fish()->second;
        entity.Fish->HitPoints = strength;
        client.Line.IsOut = true;
        TestRoom->Bite(client, entity);
        return entity.Id;
    };
    ben.Profile.Exchange({}, GoodsItem(GoodsType::PowerUp, hashed("powerSpawnShoal"), 1));
    Ann().Profile.Exchange({}, GoodsItem(GoodsType::Chest, hashed("chestRare"), 1)); // can only be opened in a slot
    uint32_t bensFish = bite(ben, 1), strong = bite(Ann(), 30000);
    const NetworkKitLoadoutData annWears = Ann().Profile.Loadout(), benWears = ben.Profile.Loadout();
    float bensPlace = FromNet(TestRoom->Find(ben.Boat)->Last.position()).X;

    auto kit = [](KitAction action, uint64_t id) {
        return [=](auto& b) { return wire::CreateMessageKitActionRequest(b, uint8_t(action), id); };
    };
    auto collect = [](uint32_t hook, uint32_t entity) {
        return [=](auto& b) { return wire::CreateMessageHookCollected(b, hook, entity); };
    };
    std::string before = StoredPossessions(Kept);
    auto expectNoGain = [&](const std::string& what, auto create) {
        Say(create);
        EXPECT_EQ(StoredPossessions(Kept), before) << "Forged message: " << what;
        EXPECT_EQ(Received[Type::FishCollected] + Received[Type::ChestOpenReply] + Received[Type::AdRewardReply], 0)
            << "Forged message: " << what;
        before = StoredPossessions(Kept);
    };
    // Fish
    expectNoGain("landing another player's fish with that player's hook", collect(ben.Hook, bensFish));
    expectNoGain("breaking another player's line", [&](auto& b) { return wire::CreateMessageLineBroken(b, ben.Hook); });
    expectNoGain("casting from another player's boat",
                 [&](auto& b) { return wire::CreateMessageLineCast(b, ben.Boat, 10); });
    Say(collect(Ann().Hook, strong)); // a fish with hit points left
    EXPECT_EQ(Received[Type::FishCollected], 0);
    before = StoredPossessions(Kept); // missions have counted the cast that ended with this refused catch
    expectNoGain("landing another player's fish", collect(Ann().Hook, bensFish));
    expectNoGain("landing a fish that has not bitten", collect(Ann().Hook, fish()->first));
    EXPECT_EQ(ben.Line.Fish, bensFish);
    expectNoGain("moving another player's boat", [&](auto& b) {
        std::vector<wire::SyncEntityState> states{{ben.Boat, 9, ToNet({40, 0}), 0}};
        return wire::CreateMessageSyncEntities(b, b.CreateVectorOfStructs(states));
    });
    EXPECT_EQ(FromNet(TestRoom->Find(ben.Boat)->Last.position()).X, bensPlace);

    // Gear
    for (KitAction action : {KitAction::Sell, KitAction::Upgrade, KitAction::Delete, KitAction(99)}) {
        expectNoGain("selling or changing another player's gear", kit(action, benWears[GoodsType::Rod]));
        expectNoGain("selling or changing gear that does not exist", kit(action, ~0ull));
        expectNoGain("selling worn gear, or upgrading it without coins", kit(action, annWears[GoodsType::Rod]));
    }
    // Goods and prices
    for (int multiplier : {0, 3, 11, 65535})
        expectNoGain("a bait multiplier that the game does not offer",
                     [&](auto& b) { return wire::CreateMessageBaitMultiplierRequest(b, uint16_t(multiplier)); });
    for (const char* product : {"nothing", "productAdWatchShrimp", "productKitLegendary", "productCoin4"})
        expectNoGain(std::string("buying ") + product,
                     [&](auto& b) { return wire::CreateMessageProductBuyRequest(b, hashed(product)); });
    for (auto [placement, product] : {std::pair{"adPlacementShrimp", "productBaitShrimp"},
                                      {"adPlacementSkipChestTimer", "productAdWatchShrimp"},
                                      {"nothing", "productAdWatchGearOffer"},
                                      {"adPlacementShrimp", "nothing"}})
        expectNoGain(std::string("an ad reward: ") + product, [&](auto& b) {
            return wire::CreateMessageAdRewardRequest(b, hashed(placement), hashed(product));
        });
    expectNoGain("using another player's power-up",
                 [&](auto& b) { return wire::CreateMessagePowerUpUse(b, hashed("powerSpawnShoal")); });
    expectNoGain("claiming to own a million coins", [](auto& b) {
        std::vector<wire::SyncGoodsState> goods{{uint16_t(LootID::Coin), 1'000'000}};
        return wire::CreateMessageGoodsInventoryUpdate(b, uint8_t(GoodsType::Loot), b.CreateVectorOfStructs(goods));
    });
    // Chests, missions, mails, the fish book
    for (const char* chest : {"chestGear", "chestRare", "nothing"})
        expectNoGain(std::string("opening the chest ") + chest,
                     [&](auto& b) { return wire::CreateMessageChestOpenRequest(b, hashed(chest)); });
    // Remove the chest that waits for a slot, because it would move into a free one.
    Ann().Profile.Exchange(GoodsItem(GoodsType::Chest, hashed("chestRare"), 1));
    before = StoredPossessions(Kept);
    for (int slot : {0, 4, 255}) {
        for (int action = 0; action < 8; ++action)
            expectNoGain("an action on an empty chest slot", [&](auto& b) {
                return wire::CreateMessageChestSlotActionRequest(b, uint8_t(slot), uint8_t(action));
            });
        expectNoGain("an ad reward for an empty chest slot", [&](auto& b) {
            return wire::CreateMessageAdRewardOpenSlotRequest(b, hashed("adPlacementSkipChestTimer"), uint8_t(slot));
        });
    }
    for (const char* mission : {"missionUpgradeGear", "missionCatchFish", "nothing"})
        expectNoGain(std::string("claiming the mission ") + mission, [&](auto& b) {
            return wire::CreateMessageMissionActionRequest(b, hashed(mission), uint8_t(MissionAction::Redeem));
        });
    for (const std::string& mail :
         {Kept.Select("SELECT id FROM inbox WHERE uid = 'ben'")[0].Text(0), std::string("' OR '1'='1")})
        expectNoGain("opening the mail " + mail,
                     [&](auto& b) { return wire::CreateMessageInboxOpenRequest(b, b.CreateString(mail)); });
    for (int any : {0, 1, 6, 255}) {
        expectNoGain("levelling up a fish that was never caught", [&](auto& b) {
            return wire::CreateMessageFishUpgrade(b, any ? hashed("fishGoldfish") : uint16_t(0));
        });
        expectNoGain("claiming the reward of an incomplete collection", [&](auto& b) {
            return wire::CreateMessageCollectionRedeemRequest(b, uint8_t(any), uint8_t(any));
        });
    }
    EXPECT_EQ(Ended, DisconnectReason::None);

    // The server pays for at most as many ads a day as two honest devices could show.
    int paid = 0;
    for (int i = 0; i < 9; ++i) {
        Say([&](auto& b) {
            return wire::CreateMessageAdRewardRequest(b, hashed("adPlacementGearChest"),
                                                      hashed("productAdWatchGearOffer"));
        });
        paid += Received[Type::AdRewardReply];
    }
    EXPECT_EQ(paid, 2 * Tables.AdPlacementDB().GetConfig("adPlacementGearChest")->DailyLimit);
    EXPECT_EQ(Ann().Profile.Amount(GoodsType::Chest, hashed("chestGear")), paid);
}

// Missions pay for casts, so clients might fake them.
TEST_F(RoomTest, MissionsCountEachCastButNoFakedOnes) {
    auto casts = [&](double seconds) {
        auto counted = [&] { return Ann().Missions.Of(*Tables.MissionDB().GetConfig("missionCastBait")).Progress; };
        int before = counted();
        for (int i = 0; i < 100; ++i) {
            Clock::Turn(seconds);
            Say([&](auto& b) { return wire::CreateMessageLineCast(b, Ann().Boat, 1); });
            Say([&](auto& b) { return wire::CreateMessageLineBroken(b, Ann().Hook); });
        }
        return counted() - before;
    };
    EXPECT_LE(casts(0.03), 1);  // too fast for a real player: only the first cast may count
    EXPECT_EQ(casts(0.3), 100); // as fast as a player who reels in at once
}

// The client puts its hook in front of the nearest fish, and claims at once to have landed it.
TEST_F(RoomTest, ACheatingClientLandsNoFasterThanItsReelAllows) {
    Ann().TutorialStates = Client::ALL_TUTORIALS;
    int caught = 0;
    constexpr int MINUTES = 3;
    for (int tick = 0; tick < MINUTES * 600; ++tick) {
        Clock::Turn(0.1);
        TestRoom->Tick();
        Client& ann = Ann();
        Vec2 boat = FromNet(TestRoom->Find(ann.Boat)->Last.position());
        Vec2 mouth = boat + Vec2{0, 99};
        for (auto& [id, entity] : TestRoom->Entities())
            if (entity.Fish && !entity.Owner && (entity.Fish->Position - boat).Length() < (mouth - boat).Length())
                mouth = entity.Fish->Position;
        if (uint32_t fish = ann.Line.Fish) {
            Say([&](auto& b) { return wire::CreateMessageHookCollected(b, ann.Hook, fish); });
            caught += Received[Type::FishCollected];
        }
        Say([&](auto& b) { return wire::CreateMessageLineCast(b, ann.Boat, 1); });
        std::vector<wire::SyncEntityState> states{{ann.Hook, uint16_t(tick), ToNet(mouth), 0}};
        Say([&](auto& b) { return wire::CreateMessageSyncEntities(b, b.CreateVectorOfStructs(states)); });
    }
    EXPECT_GT(caught, MINUTES);
    EXPECT_LT(caught, 16 * MINUTES); // the server allows about 15 a minute; honest players land up to five
}

// If bites weren't spaced out, seven cheating clients would leave no fish for another player.
TEST_F(RoomTest, InACrowdedRoomPlayersHaveToWaitBetweenBites) {
    Client& ann = Ann();
    ann.TutorialStates = Client::ALL_TUTORIALS;
    auto waitForBite = [&] { // moves all fish next to the hook, and returns the seconds until a bite
        Say([&](auto& b) { return wire::CreateMessageHookCollected(b, ann.Hook, ann.Line.Fish); });
        for (auto& [id, entity] : TestRoom->Entities())
            if (entity.Fish) entity.Fish->Position = {3, -5}, entity.Fish->LastAngler = 0;
        ann.Line.IsOut = true;
        ann.Line.Hook = {0, -5};
        ann.Line.CastFrom = 30;
        double since = Clock::Seconds();
        while (!ann.Line.Fish && Clock::Seconds() < since + 20) Pass(FishSchool::TICK);
        return Clock::Seconds() - since;
    };
    waitForBite();
    EXPECT_LT(waitForBite(), 6);
    for (uint64_t id : {2, 3, 4}) Arrive(id, "another");
    double seconds = waitForBite();
    EXPECT_GT(seconds, 7);
    EXPECT_LT(seconds, 13);
}

TEST_F(RoomTest, OnePlayerCannotAttractAllFishOrMoveHookedFishFarAway) {
    Client& ann = Ann();
    ann.TutorialStates = Client::ALL_TUTORIALS;
    ann.Line.IsOut = true;
    for (int tick = 0; tick < 600; ++tick) { // moves the hook, so that no fish ever reaches it
        ann.Line.Hook = {tick % 2 ? 4.f : -4.f, -5};
        Pass(FishSchool::TICK);
    }
    auto follows = [](auto& entity) { return entity.second.Fish && entity.second.Fish->Angler; };
    EXPECT_LE(std::ranges::count_if(TestRoom->Entities(), follows), 3);

    Entity& caught =
        std::ranges::find_if(TestRoom->Entities(), [](auto& entity) { return bool(entity.second.Fish); })->second;
    float x = caught.Fish->Position.X;
    for (int i = 0; i < 3; ++i) {
        caught.Fish->LastAngler = 2; // as if another player had hooked it last
        ann.Line.IsOut = true;
        TestRoom->Bite(ann, caught);
        std::vector<wire::SyncEntityState> far{{caught.Id, 0, ToNet({x < 0 ? 127.f : -127.f, -127}), 0}};
        Say([&](auto& b) { return wire::CreateMessageSyncEntities(b, b.CreateVectorOfStructs(far)); });
        Say([&](auto& b) { return wire::CreateMessageLineBroken(b, ann.Hook); });
        EXPECT_NEAR(caught.Fish->Position.X, x, 21);
        EXPECT_GT(caught.Fish->Position.Y, -10);
    }
}

TEST_F(RoomTest, AnotherSpecialFishCanAppearWhileOneIsOnThePlayersHook) {
    Rules.SpecialFishShare = 1;
    Client& ann = Ann();
    ann.TutorialStates = Client::ALL_TUTORIALS;
    ann.ViewWidth = 20;
    ann.Line.IsOut = true;
    std::set<uint32_t> seen;
    uint32_t held = 0;
    auto findNext = [&]() -> uint32_t {
        for (int tick = 0; tick < 6000; ++tick) {
            if (const Entity* fish = TestRoom->Find(held)) // keep the hook out of its reach
                ann.Line.Hook = fish->Fish->Position + Vec2{tick % 2 ? 4.f : -4.f, 0};
            Pass(FishSchool::TICK);
            for (auto& [id, entity] : TestRoom->Entities())
                if (entity.Fish && entity.Fish->Species->SpecialFish() && seen.insert(id).second) return id;
        }
        return 0;
    };
    held = findNext();
    ASSERT_TRUE(held);
    // Make this a fish that the server has sent to Ann's hook, and that her rod can hold.
    Fish& guest = *TestRoom->Entities().at(held).Fish;
    guest.Host = ann.Id;
    guest.HitPoints = 1;
    uint32_t next = findNext();
    ASSERT_TRUE(next) << "No special fish appears while another one follows Ann's hook";
    EXPECT_TRUE(TestRoom->Find(held));
    held = next;
    TestRoom->Bite(ann, TestRoom->Entities().at(held));
    EXPECT_TRUE(findNext()) << "No special fish appears while another one is on Ann's hook";
    EXPECT_TRUE(TestRoom->Find(held));
}

TEST_F(RoomTest, LongerCastsCatchRarerFish) {
    Rules.WantedFishShare = 0; // no extra fish of the activity's species, which also bite close to the boat
    Client& ann = Ann();
    ann.TutorialStates = Client::ALL_TUTORIALS;
    auto countRarer = [&](float away) {
        int rarer = 0;
        for (int bites = 0; bites < 400; ++bites) {
            Say([&](auto& b) { return wire::CreateMessageLineCast(b, ann.Boat, 1); });
            while (!ann.Line.Fish) {
                Clock::Turn(FishSchool::TICK);
                ann.LastHeard = Clock::Seconds();
                ann.Line.Hook = {ann.Line.CastFrom + away, -5};
                TestRoom->Tick();
            }
            rarer += TestRoom->Find(ann.Line.Fish)->Fish->Species->Rarity > Rarity::Common;
            uint32_t fish = ann.Line.Fish;
            Say([&](auto& b) { return wire::CreateMessageLineBroken(b, ann.Hook); });
            TestRoom->Despawn(fish);
        }
        return rarer;
    };
    int near = countRarer(4);
    EXPECT_GT(countRarer(12), near);
}

TEST_F(RoomTest, FishAroundAHookRarelyHideEachOther) {
    Client& ann = Ann();
    ann.TutorialStates = Client::ALL_TUTORIALS;
    int seen = 0, hidden = 0;
    auto count = [&] {
        std::vector<const Fish*> near;
        for (auto& [id, entity] : TestRoom->Entities())
            if (entity.Fish && std::abs(entity.Fish->Position.X - ann.Line.Hook.X) < 8) near.push_back(&*entity.Fish);
        for (const Fish* fish : near)
            hidden += std::ranges::any_of(near, [fish](const Fish* other) {
                Vec2 away = fish->Position - other->Position, size = (fish->HalfSize + other->HalfSize) / 2;
                return other != fish && std::abs(away.X) < size.X && std::abs(away.Y) < size.Y;
            });
        seen += int(near.size());
    };
    for (int bites = 0; bites < 300; ++bites) {
        Say([&](auto& b) { return wire::CreateMessageLineCast(b, ann.Boat, 1); });
        ann.Line.Hook = {ann.Line.CastFrom + 5, -5};
        for (; !ann.Line.Fish; count()) Pass(FishSchool::TICK);
        uint32_t fish = ann.Line.Fish;
        Say([&](auto& b) { return wire::CreateMessageLineBroken(b, ann.Hook); });
        TestRoom->Despawn(fish);
        for (int tick = 0; tick < 50; ++tick, count()) Pass(FishSchool::TICK);
    }
    EXPECT_LT(hidden, 0.05 * seen);
}

TEST_F(RoomTest, FishBiteAlmostAsSoonAtTheEndOfTheSeaAsInTheMiddle) {
    Client& ann = Ann();
    ann.TutorialStates = Client::ALL_TUTORIALS;
    ann.ViewWidth = 17;                               // no fish appear in view
    auto waitForBites = [&](float boat, float hook) { // returns the seconds from all casts to their bites
        TestRoom->Entities().at(ann.Boat).Last = {ann.Boat, 1, ToNet({boat, 0}), 0};
        ann.CameraX = boat;
        Pass(60);
        double seconds = 0;
        for (int bites = 0; bites < 1500; ++bites) {
            Say([&](auto& b) { return wire::CreateMessageLineCast(b, ann.Boat, 1); });
            ann.Line.CastFrom = boat;
            ann.Line.Hook = {hook, -5};
            for (; !ann.Line.Fish; seconds += FishSchool::TICK) Pass(FishSchool::TICK);
            uint32_t fish = ann.Line.Fish;
            Say([&](auto& b) { return wire::CreateMessageLineBroken(b, ann.Hook); });
            TestRoom->Despawn(fish);
            Pass(5);
        }
        return seconds;
    };
    float end = float(TestRoom->Stage().WorldWidth) / 2;
    double middle = waitForBites(0, 3);
    EXPECT_LT(waitForBites(end - 4, end - 0.5f), 1.2 * middle);
}

// Players whose request cannot be saved are disconnected. When they return, they own what the server last reported.
TEST_F(RoomTest, PlayersLoseNothingIfTheDiskIsFull) {
    uint16_t chest = CRC::CRC16("chestGear");
    size_t owned = Ann().Profile.Kits().size();
    Ann().Profile.Exchange({}, GoodsItem(GoodsType::Chest, chest, 1000));
    Kept.Change("PRAGMA max_page_count = 1"); // no more pages than now, as on a full disk
    std::string before;
    for (int i = 0; i < 1000 && Ended == DisconnectReason::None; ++i) {
        before = StoredPossessions(Kept);
        Say([&](auto& b) { return wire::CreateMessageChestOpenRequest(b, chest); });
    }
    EXPECT_EQ(Ended, DisconnectReason::ServerError);
    EXPECT_EQ(Received[Type::ChestOpenReply], 0);
    EXPECT_TRUE(TestRoom->Clients().empty());
    EXPECT_EQ(StoredPossessions(Kept), before);

    Kept.Change("PRAGMA max_page_count = 1000000");
    int left = Arrive(1, "ann").Profile.Amount(GoodsType::Chest, chest);
    EXPECT_EQ(size_t(1000 - left) + owned, Ann().Profile.Kits().size());
}

}
}
