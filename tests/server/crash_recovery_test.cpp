// The power may fail at any moment. All changes that the server has reported to a player must then be on disk, and
// later ones must be there completely or not at all.

#include "common/hashing.h"
#include "engine/random.h"
#include "server/rest/router.h"
#include "tests/server/sea_test.h"

#include <fstream>

namespace tidewake::server {
namespace {

enum class Action : uint8_t { Cast, Catch, Buy, Sell };
constexpr const char* ACTION_NAMES[] = {"cast", "catch", "purchase", "sale"};

// What Ann, the only player, owns
struct PlayerTotals {
    int64_t Coins = 0, Shrimp = 0, Squid = 0, Kits = 0, Fish = 0, XP = 0;
    bool operator==(const PlayerTotals&) const = default;

    bool IsAfter(const PlayerTotals& before, Action action) const {
        PlayerTotals change{Coins - before.Coins, Shrimp - before.Shrimp, Squid - before.Squid,
                            Kits - before.Kits,   Fish - before.Fish,     XP - before.XP};
        switch (action) {
        case Action::Cast: return change == PlayerTotals{.Shrimp = -1};
        case Action::Catch:
            return change == PlayerTotals{.Coins = std::max<int64_t>(10, change.Coins),
                                          .Fish = 1,
                                          .XP = std::max<int64_t>(1, change.XP)};
        case Action::Buy: return change == PlayerTotals{.Coins = std::min<int64_t>(-1, change.Coins), .Squid = 10};
        default: return change == PlayerTotals{.Coins = std::max<int64_t>(1, change.Coins), .Kits = -1};
        }
    }
    std::string ToString() const {
        return std::to_string(Coins) + " coins, " + std::to_string(Shrimp) + " shrimp, " + std::to_string(Squid) +
               " squid, " + std::to_string(Kits) + " kits, " + std::to_string(Fish) + " fish, " + std::to_string(XP) +
               " XP";
    }
};

struct CrashRecoveryTest : SeaTest {
    std::unique_ptr<Angler> Ann;
    std::vector<uint64_t> Spare; // hats that she does not wear
    int Answers = 0;             // replies to Ask()

    std::string Disk = Server.Folder() + "-disk"; // what a power cut would leave

    static void Copy(const std::string& from, const std::string& to) {
        std::filesystem::remove_all(to);
        std::filesystem::create_directories(to);
        // Copy the write-ahead log first. If SQLite moves its changes to the database meanwhile, both copies have them.
        // In the other order, they could be missing from both.
        for (const char* file : {"/server.db-wal", "/server.db"})
            if (std::filesystem::exists(from + file)) std::filesystem::copy(from + file, to + file);
    }
    ~CrashRecoveryTest() override {
        for (const char* end : {"", "-look"}) std::filesystem::remove_all(Disk + end);
    }

    PlayerTotals Read() {
        Copy(Disk, Disk + "-look");
        Store kept(Disk + "-look/server.db");
        EXPECT_EQ(kept.Select("PRAGMA integrity_check")[0].Text(0), "ok");
        auto number = [&](Query query, std::initializer_list<Value> values = {}) {
            return kept.Select(query, values)[0].Number(0);
        };
        constexpr Query AMOUNT = "SELECT SUM(amount) FROM goods WHERE type = ? AND id = ?";
        return {number(AMOUNT, {int(GoodsType::Loot), int(LootID::Coin)}),
                number(AMOUNT, {int(GoodsType::Bait), CRC::CRC16("baitShrimp")}),
                number(AMOUNT, {int(GoodsType::Bait), CRC::CRC16("baitSquid")}),
                number("SELECT COUNT(*) FROM kits WHERE uid > ''"),
                number("SELECT SUM(count) FROM fish_book"),
                number("SELECT SUM(xp) FROM users")};
    }
    // Makes a player who can do everything a hundred times without reaching a new level.
    void Begin() {
        Ann = Arrive("Ann");
        Server.End(SIGTERM);
        {
            Store kept(Server.Folder() + "/server.db");
            kept.Change("UPDATE users SET xp = 50000");
            kept.Change("UPDATE goods SET amount = 500 WHERE type = ?", {int(GoodsType::Bait)});
            kept.Change("UPDATE players SET bait = ?", {CRC::CRC16("baitShrimp")});
            kept.Change("INSERT INTO goods (uid, type, id, amount) SELECT uid, ?, ?, 1000000 FROM users",
                        {int(GoodsType::Loot), int(LootID::Coin)});
            for (int i = 0; i < 100; ++i)
                kept.Change("INSERT INTO kits (uid, gear, effects, attributes) SELECT uid, gear, effects, 0 FROM kits "
                            "WHERE id = ?",
                            {Ann->Loadout[GoodsType::Hat]});
        }
        Ann->Player->HeardEvent.Join(*Ann, [this](const NetworkMessage& message) {
            auto* kits = message.As<NetworkMessageKitInventoryUpdate>();
            if (kits && !kits->KitsID.empty()) { // an empty list belongs to a sale, not to Ask()
                ++Answers;
                Spare = kits->KitsID;
                std::erase(Spare, Ann->Loadout[GoodsType::Hat]);
            }
        });
        ComeBack();
    }
    void ComeBack() {
        Copy(Server.Folder(), Disk);
        setenv("TIDEWAKE_DISK", Disk.c_str(), 1);
        // LD_PRELOAD ends a path at a space, which the absolute path may contain. So use a relative one.
        setenv("LD_PRELOAD", ("./" + std::filesystem::relative(TIDEWAKE_POWER_CUT).string()).c_str(), 1);
        Server.Start();
        unsetenv("LD_PRELOAD");
        Ann->Hook = 0;
        Ann->Heard.clear();
        Ann->Player->Enter();
        ASSERT_TRUE(WaitFor([&] { return Ann->Hook && Ann->Has(Type::TutorialUpdate); })) << Log.Text();
        Ask();
        ASSERT_TRUE(WaitFor([&] { return Answers; }));
    }
    // Messages are handled in order, so the reply shows that all earlier ones have been handled.
    void Ask() {
        Answers = 0;
        NetworkMessageKitInventoryRequest hats;
        hats.GearType = GoodsType::Hat;
        Ann->Say(hats);
    }
    void Do(Action action) {
        if (action == Action::Cast) {
            NetworkMessageLineCast cast;
            cast.SenderEntityID = Ann->Boat;
            Ann->Say(cast);
        } else if (action == Action::Catch) {
            Collect(*Ann, Ann->Hook, Ann->Fish);
        } else if (action == Action::Buy) {
            NetworkMessageProductBuyRequest squid;
            squid.HashedProductID = CRC::CRC16("productBaitSquid");
            Ann->Say(squid);
        } else {
            NetworkMessageKitActionRequest sell;
            sell.Action = KitAction::Sell;
            sell.KitID = Spare.back();
            Ann->Say(sell);
        }
        Ask();
    }
    void ReelIn() { // with nothing on the hook
        Collect(*Ann, Ann->Hook, 0);
        Ask();
        ASSERT_TRUE(WaitFor([&] { return Answers; }));
    }
};

TEST_F(CrashRecoveryTest, ChangesConfirmedToThePlayerSurviveAPowerCutAndNoneIsHalfSaved) {
    int rounds = std::getenv("TIDEWAKE_LONG") ? 25 : 4, confirmed = 0, stored = 0;
    ASSERT_NO_FATAL_FAILURE(Begin());
    for (int round = 0; round < rounds; ++round) {
        auto last = Action(round % 4);
        if (last == Action::Catch) {
            do ASSERT_TRUE(WaitForBite(*Ann));
            while (ReleaseIfTooStrong(*Ann));
        }
        PlayerTotals before = Read();
        // First, some actions without a power cut: each is on disk when its reply arrives.
        if (last != Action::Catch)
            for (Action action : {Action::Buy, Action::Cast, Action::Sell}) {
                Do(action);
                ASSERT_TRUE(WaitFor([&] { return Answers; }));
                PlayerTotals now = Read();
                EXPECT_TRUE(now.IsAfter(before, action))
                    << "A " << ACTION_NAMES[int(action)] << " was confirmed, but changed the database from\n"
                    << before.ToString() << " to\n"
                    << now.ToString();
                before = now;
                if (action == Action::Cast) ASSERT_NO_FATAL_FAILURE(ReelIn());
            }
        // Then, an action during which the server dies. It may take a tenth of a second until the message is sent.
        Do(last);
        WaitFor([] { return false; }, double(Random::Global().Float(0, 0.15f)));
        Server.End(SIGKILL);
        Copy(Disk, Server.Folder());
        // Once Ann's client notices that the connection has ended, it has received everything that the server sent.
        ASSERT_TRUE(WaitFor([&] { return !Ann->Player->IsInRoom(); }));
        PlayerTotals after = Read();
        bool isStored = after.IsAfter(before, last);
        EXPECT_TRUE(isStored || (after == before && !Answers))
            << "A " << ACTION_NAMES[int(last)] << (Answers ? " that was confirmed" : "")
            << " before the power cut has changed the database from\n"
            << before.ToString() << " to\n"
            << after.ToString();
        confirmed += Answers > 0;
        stored += isStored;

        ASSERT_NO_FATAL_FAILURE(ComeBack());
        EXPECT_EQ(std::pair(Ann->Coins, Ann->Shrimp), std::pair(int(after.Coins), int(after.Shrimp)));
        EXPECT_EQ(Read(), after);
    }
    std::cout << "The power failed " << rounds << " times. " << stored << " of the last actions were stored, and "
              << confirmed << " of them were confirmed to the player.\n";
}

TEST_F(CrashRecoveryTest, OnlyPlayersWithUnsavedChangesWaitWhileTheDiskHangs) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    auto ben = Arrive("Ben");
    auto openInbox = [this](const Angler& whose) {
        Store kept(Server.Folder() + "/server.db");
        const std::string& uid = whose.Player->Uid();
        auto request = std::make_unique<HttpRequest>("GET", "http://" + OwnAddress() + ":8080/mailbox/inbox/" + uid);
        request->AddHeader("Authorization",
                           "Basic " + Hashing::Base64(uid + ":" + Router(kept).NewSession(uid, "game")));
        request->Send();
        return request;
    };
    std::ofstream(Disk + "/hangs");
    Do(Action::Cast);
    ASSERT_TRUE(WaitFor([&] { return ben->Has(Type::LineCast); }));
    Ann->Say(NetworkMessageClientDisconnect());
    ASSERT_TRUE(WaitFor([&] { return ben->Has(Type::ClientQuit); }));
    auto anns = openInbox(*Ann), bens = openInbox(*ben);
    ben->Say(NetworkMessageCollectionStateRequest());
    EXPECT_TRUE(WaitFor([&] { return bens->IsDone() && ben->Has(Type::CollectionStateReply); }));
    EXPECT_FALSE(anns->IsDone());
    EXPECT_EQ(Answers, 0);
    EXPECT_TRUE(Ann->Player->IsInRoom()); // the disconnection has to wait for the reply

    std::filesystem::remove(Disk + "/hangs");
    EXPECT_TRUE(WaitFor([&] { return anns->IsDone() && !Ann->Player->IsInRoom(); }));
}

TEST_F(CrashRecoveryTest, TheServerEndsWithoutReplyingIfTheDiskFails) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    std::filesystem::remove_all(Disk);
    Do(Action::Buy);
    EXPECT_TRUE(WaitFor([&] { return !Ann->Player->IsInRoom(); }));
    EXPECT_EQ(Answers, 0);
    EXPECT_EQ(Server.End(SIGTERM), 2);
    EXPECT_NE(Server.Log().find("The disk failed to store data"), std::string::npos);
}
}
}
