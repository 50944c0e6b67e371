// How the database is protected against a second server, damage, failed updates and a full disk.

#include "backend/ranking_api.h"
#include "common/hashing.h"
#include "engine/device/files.h"
#include "engine/log.h"
#include "gamedata/signing_key.h"
#include "server/daily_backup.h"
#include "server/folder_lock.h"
#include "server/game/chest_slots.h"
#include "server/game/game_server.h"
#include "server/game/profile.h"
#include "server/rest/routes.h"
#include "tests/server/first_database.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sqlite3.h>
#include <sys/syscall.h>
#include <unistd.h>

// Replaces the system's fdatasync, to measure how much of a backup is synced to disk at a time.
static uintmax_t keptOfCopy = 0, mostAtOnce = 0; // bytes
static bool failsOnce = false;
static std::atomic<bool> isHanging = false; // while true, a backup waits for the disk, for up to two seconds
extern "C" int fdatasync(int file) {
    std::error_code error;
    std::string link = "/proc/self/fd/" + std::to_string(file);
    if (std::filesystem::read_symlink(link, error).extension() == ".part") {
        for (int i = 0; i < 200 && isHanging; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        isHanging = false;
        uintmax_t now = std::filesystem::file_size(link, error);
        mostAtOnce = std::max(mostAtOnce, now - std::exchange(keptOfCopy, now));
        if (std::exchange(failsOnce, false)) return -1;
    }
    return int(syscall(SYS_fdatasync, file));
}

namespace tidewake::server {
namespace {

namespace fs = std::filesystem;

struct DatabaseTest : testing::Test {
    LogCapture Log;
    std::string Folder = Files::DataFolder() + "/keeping-" + std::to_string(getpid()), Path = Folder + "/server.db";

    DatabaseTest() { fs::create_directories(Folder); }
    ~DatabaseTest() override { fs::remove_all(Folder); }

    std::string Refusal(auto open) {
        try {
            open();
        } catch (const StoreError& error) {
            return error.what();
        }
        return "";
    }
    void Damage() { // in the middle, so that the file still begins correctly
        std::fstream file(Path, std::ios::in | std::ios::out | std::ios::binary);
        file.seekp(std::streamoff(fs::file_size(Path) / 2 / 4096 * 4096));
        file << std::string(4096, 'x');
    }
    static void MakeLarge(Store& store) {
        store.Change("INSERT INTO aliases (alias, uid) WITH RECURSIVE numbers (i) AS "
                     "(SELECT 1 UNION ALL SELECT i + 1 FROM numbers WHERE i < 200000) SELECT i, 'ann' FROM numbers");
    }
    std::vector<std::string> Copies() {
        std::vector<std::string> names;
        for (auto& file : fs::directory_iterator(Folder))
            if (std::string name = file.path().filename(); name.starts_with("copy-")) names.push_back(name);
        std::ranges::sort(names);
        return names;
    }
};

TEST_F(DatabaseTest, TwoServersCannotUseTheSameFolder) {
    auto lock = [this] { FolderLock second(Folder); };
    {
        FolderLock first(Folder);
        EXPECT_NE(Refusal(lock).find("A server is already running in " + Folder), std::string::npos);
    }
    EXPECT_EQ(Refusal(lock), "");
}

TEST_F(DatabaseTest, ReadingInATransactionBlocksNoWriter) {
    Store first(Path), second(Path);
    auto count = [](Store& store) { return store.Select("SELECT COUNT(*) FROM aliases")[0].Number(0); };
    first.InTransaction([&] {
        EXPECT_EQ(count(first), 0);
        second.Change("INSERT INTO aliases (alias, uid) VALUES ('a', 'ann')");
        first.Change("INSERT INTO aliases (alias, uid) VALUES ('b', 'ben')");
        EXPECT_EQ(count(second), 1);
    });
    EXPECT_EQ(count(second), 2);
    EXPECT_THROW(first.InTransaction([&] {
        first.Change("DELETE FROM aliases");
        throw std::runtime_error("cancelled");
    }),
                 std::runtime_error);
    EXPECT_EQ(count(second), 2);
}

TEST_F(DatabaseTest, MigratingTheOldestDatabaseFormatKeepsPlayersPossessions) {
    sqlite3* old;
    ASSERT_EQ(sqlite3_open(Path.c_str(), &old), SQLITE_OK);
    EXPECT_EQ(sqlite3_exec(old, FIRST_DATABASE, nullptr, nullptr, nullptr), SQLITE_OK) << sqlite3_errmsg(old);
    sqlite3_close(old);

    Store grown(Path), fresh(":memory:");
    // With this copy, the host can go back to the old server.
    ASSERT_EQ(sqlite3_open((Folder + "/before-update.db").c_str(), &old), SQLITE_OK);
    EXPECT_EQ(sqlite3_exec(old, "SELECT boat FROM players", nullptr, nullptr, nullptr), SQLITE_OK);
    sqlite3_close(old);
    auto columns = [](Store& store) {
        std::string text;
        for (const Row& row : store.Select("SELECT tables.name || '.' || columns.name FROM sqlite_schema AS tables, "
                                           "pragma_table_info(tables.name) AS columns ORDER BY 1"))
            text += row.Text(0) + "\n";
        return text;
    };
    EXPECT_EQ(columns(grown), columns(fresh)) << "New tables and columns need a migration step";

    GameDatabases tables;
    ServerRules rules;
    ASSERT_TRUE(SigningKey::Load(Files::GameDataFolder()) && tables.Load(Files::GameDataFolder()));
    Profile eve({grown, tables, rules}, "eve");
    EXPECT_EQ(eve.Xp(), 123);
    EXPECT_EQ(eve.Amount(GoodsType::Loot, uint16_t(LootID::Coin)), 4000);
    EXPECT_EQ(std::pair(eve.Bait(), eve.BaitMultiplier()), std::pair(uint16_t(7), uint16_t(2)));
    for (uint64_t kit = 1; GoodsType slot : {GoodsType::Boat, GoodsType::Fisher, GoodsType::Gloves, GoodsType::Hat,
                                             GoodsType::Reel, GoodsType::Rod})
        EXPECT_EQ(eve.Loadout()[slot], kit++);
    EXPECT_EQ(eve.Kit(6)->Effects.at(0).Level, 5);
    EXPECT_EQ(eve.Kit(2)->GearHashedID, CRC::CRC16("fisherOlaf"));
    EXPECT_EQ(eve.Kit(7)->GearHashedID, CRC::CRC16("fisherOctopus")); // made from her old character, with its levels
    EXPECT_EQ(eve.Kit(7)->Effects.at(0).Level, 3);
    std::string friendsCode = grown.Select("SELECT friend FROM friends WHERE uid = 'eve'")[0].Text(0);
    EXPECT_EQ(FindUser(grown, friendsCode)->PlayerName, "Finn");
    EXPECT_EQ(grown.Select("SELECT uid FROM mates WHERE place = 4 AND number = 1")[0].Text(0), friendsCode);
    EXPECT_EQ(friendsCode.size(), 8u);
    EXPECT_FALSE(friendsCode.starts_with("mate"));
    // In the old database, this reel only has an effect that stuns. It gets the two effects that it lacks: critical
    // hits, without which it cannot stun, and a main effect.
    EXPECT_EQ(eve.Kit(5)->Effects.size(), 3u);
    EXPECT_EQ(eve.Fish(99).Count, 12);
    EXPECT_EQ(eve.Amount(GoodsType::Chest, 5), 1); // a chest that waits for a slot
    EXPECT_EQ(grown.Select("SELECT streak FROM check_ins")[0].Number(0), 1);

    grown.Change("DELETE FROM worn WHERE slot = 5");              // as if hats were new to the game
    grown.Change("UPDATE kits SET gear = 1 WHERE id = 6");        // as if this rod had been removed from the game
    grown.Change("UPDATE kits SET effects = '1:3' WHERE id = 5"); // as if this reel's effects had been removed, too
    grown.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) VALUES ('eve', 0, 1, 1, 0)");
    Profile later({grown, tables, rules}, "eve");
    EXPECT_GT(later.Attribute(FishingAttribute::ReelingSpeed), 0);
    EXPECT_EQ(later.Kit(5)->Effects.at(0).Level, 3);
    for (GoodsType slot : {GoodsType::Hat, GoodsType::Rod})
        EXPECT_TRUE(later.GearOf(*later.Kit(later.Loadout()[slot])));
    EXPECT_EQ(ChestSlots({grown, tables, rules}, "eve").Slots()[0], SlotState());

    eve.SetScore("week", 40);
    eve.SetScore("week", 50);
    auto counts = grown.Select("SELECT score FROM score_counts WHERE players > 0");
    ASSERT_EQ(counts.size(), 1u);
    EXPECT_EQ(counts[0].Number(0), 50);
}

TEST_F(DatabaseTest, ADatabaseOfANewerServerIsLeftAsItIs) {
    std::string crashed = Folder + "/crashed.db";
    {
        Store newer(Path);
        newer.Change("PRAGMA user_version = 1000");
        for (const char* end : {"", "-wal"}) fs::copy(Path + end, crashed + end);
    }
    for (const std::string& path : {Path, crashed}) {
        auto bytes = [&] { return Files::Read(path).value() + Files::Read(path + "-wal").value_or(""); };
        std::string before = bytes();
        EXPECT_NE(Refusal([&] { Store store(path); }).find("a newer server"), std::string::npos);
        EXPECT_TRUE(bytes() == before) << "The server has changed " << path;
    }
}

TEST_F(DatabaseTest, DailyBackupsOfThreeDaysAreKeptAndCanBeRestored) {
    // Two normal copies, one with a date in the future, an unfinished one, and a file of the host's own
    for (const char* day : {"2001-01-02.db", "2001-01-03.db", "9001-01-01.db", "2001-01-03.db.part", "of-mine.db"})
        std::ofstream(Folder + "/copy-" + day) << "old";
    {
        Store store(Path);
        store.InTransaction([&] {
            for (int i = 0; i < 1000; ++i)
                store.Change("INSERT INTO aliases (alias, uid) VALUES (?, 'ann')", {"alias" + std::to_string(i)});
        });
        DailyBackup(Folder).Make();
    }
    std::vector<std::string> copies = Copies();
    ASSERT_EQ(copies.size(), 4u);
    EXPECT_EQ(copies[0], "copy-2001-01-02.db");

    Damage();
    EXPECT_NE(Refusal([this] { Store store(Path); }).find("rename the newest copy-*.db"), std::string::npos);
    std::string latest = Folder + "/" + copies[2];
    EXPECT_EQ(latest.find("9001"), latest.npos);
    fs::rename(latest, Folder + "/kept");
    DailyBackup(Folder).Make(); // copies no damaged database, and deletes no older copy
    EXPECT_EQ(Copies().size(), 3u);
    EXPECT_TRUE(Log.Has("Cannot make today's backup"));

    std::ofstream(Path) << "not even a database, though long enough for one";
    EXPECT_NE(Refusal([this] { Store store(Path); }).find("is damaged"), std::string::npos);

    for (const char* end : {"", "-wal", "-shm"}) fs::remove(Path + end);
    EXPECT_NE(Refusal([this] { DailyBackup backup(Folder); }).find("there are copies"), std::string::npos);
    std::ofstream{Path}; // an empty file, as after a full disk
    EXPECT_NE(Refusal([this] { DailyBackup backup(Folder); }).find("there are copies"), std::string::npos);
    fs::rename(Folder + "/kept", Path);
    EXPECT_EQ(Store(Path).Select("SELECT COUNT(*) FROM aliases")[0].Number(0), 1000);

    fs::resize_file(Path, fs::space(Folder).available); // a sparse file, whose copy could fill the disk
    DailyBackup(Folder).Make();
    EXPECT_EQ(Copies().size(), 3u);
    EXPECT_TRUE(Log.Has("the disk is nearly full"));
}

TEST_F(DatabaseTest, AStoppingServerDoesNotWaitForALargeBackup) {
    {
        Store store(Path);
        MakeLarge(store);
    }
    {
        DailyBackup backup(Folder);
        backup.End();
        backup.Make();
    }
    EXPECT_TRUE(Copies().empty());
    // Before each backup, the database is checked. Here, the server stops during this check.
    static std::stop_source end;
    auto stop = [](sqlite3* opened, const char**, const sqlite3_api_routines*) {
        sqlite3_progress_handler(opened, 10'000, [](void*) { return end.request_stop(), 0; }, nullptr);
        return SQLITE_OK;
    };
    sqlite3_auto_extension(reinterpret_cast<void (*)()>(+stop));
    EXPECT_NE(Refusal([this] { Store checked(Path, end.get_token()); }).find("interrupted"), std::string::npos);
    sqlite3_reset_auto_extension();
}

TEST_F(DatabaseTest, ABackupThatTakesLongerThanAnHourDoesNotBlockTheServer) {
    Store store(Path);
    MakeLarge(store);
    DailyBackup backup(Folder);
    isHanging = true;
    backup.Make();
    backup.Make(); // an hour later
    EXPECT_TRUE(isHanging) << "The server has waited for the first backup";
    backup.End();
    isHanging = false;
}

// On leaderboards of fish sizes, nearly every score is different. On others, thousands of beginners have the same few
// points.
TEST_F(DatabaseTest, FindsAPlaceOnALeaderboardWithoutReadingEveryScore) {
    static sqlite3* database = nullptr;
    static int steps = 0; // of SQLite's virtual machine
    auto note = [](sqlite3* opened, const char**, const sqlite3_api_routines*) {
        database = opened;
        return SQLITE_OK;
    };
    sqlite3_auto_extension(reinterpret_cast<void (*)()>(+note));
    Store store(":memory:");
    sqlite3_reset_auto_extension();
    ServerLoop loop;
    GameDatabases tables;
    ServerRules rules{.BoardNames = 50};
    DiskSync keeper(loop, store, ":memory:");
    GameServer game(loop, keeper, {store, tables, rules}, 0);
    Backend backend{store, tables, rules, game, "", 0, ""};
    Router router(store);
    AddLeaderboards(router, backend);
    std::string login = "Basic " + Hashing::Base64("9:" + router.NewSession("9", "game"));
    store.Change("INSERT INTO scores (board, uid, score) WITH RECURSIVE numbers (i) AS "
                 "(SELECT 1 UNION ALL SELECT i + 1 FROM numbers WHERE i < 50000) "
                 "SELECT 'size', i, 1000000 + 20 * i FROM numbers UNION ALL SELECT 'points', i, 3 FROM numbers");
    store.Change("UPDATE scores SET score = 1 WHERE board = 'size' AND uid = '50000'");
    store.Change("DELETE FROM scores WHERE board = 'size' AND uid = '10'");

    sqlite3_progress_handler(database, 1, [](void*) { return int(!++steps); }, nullptr);
    for (std::string name : {"size", "points"}) {
        steps = 0;
        RankEntries board;
        ServerRequest request{"GET", "/ranking/leaderboards/" + name + "/9", "", login, ""};
        EXPECT_TRUE(FromJson(router.Answer(request).Body, board));
        ASSERT_EQ(board.Entries.size(), 51u);
        EXPECT_GT(board.Entries[50].Position, 50);
        EXPECT_LT(steps, 50000) << "Slow leaderboard: " << name;
        if (name == "points") continue;
        EXPECT_EQ(board.Entries[50].Position, 49990);
        EXPECT_EQ(board.NbTotalEntries, 49999);
    }
}

// While the disk is busy with a copy, players have to wait for it.
TEST_F(DatabaseTest, ALargeBackupIsSyncedToDiskInSmallParts) {
    Store store(Path);
    MakeLarge(store);
    std::string copy = Folder + "/copy-2001-01-01.db";
    failsOnce = true;
    EXPECT_THROW(store.CopyTo(copy), StoreError);
    EXPECT_FALSE(fs::exists(copy));
    keptOfCopy = mostAtOnce = 0;
    store.CopyTo(copy);
    EXPECT_EQ(keptOfCopy, fs::file_size(copy));
    EXPECT_LT(mostAtOnce, keptOfCopy / 2);
}

TEST_F(DatabaseTest, OnlyUnusedGuestAccountsAreDeleted) {
    Store store(Path);
    int64_t now = DateTime::UtcNow().Ticks;
    auto have = [&](const std::string& uid, int64_t made) {
        store.Change("INSERT INTO accounts (uid) VALUES (?)", {uid});
        store.Change("INSERT INTO users (uid, first_login, last_login) VALUES (?, '', '')", {uid});
        for (int64_t time : {int64_t(1), made})
            store.Change("INSERT INTO sessions (token, uid, kind, made) VALUES (?, ?, 'auth', ?)",
                         {uid + std::to_string(time), uid, time});
    };
    store.InTransaction([&] {
        for (int i = 0; i < 1500; ++i) have("stray" + std::to_string(i), 2);
    });
    for (const char* uid : {"player", "friend", "mail", "stray"}) have(uid, 2);
    have("new", now);
    store.Change("INSERT INTO players (uid, bait, multiplier) VALUES ('player', 1, 1)");
    store.Change("INSERT INTO friends (uid, friend) VALUES ('friend', 'player'), ('player', 'friend')");
    store.Change("INSERT INTO providers (provider, key, uid) VALUES ('password', 'a@b.c', 'mail')");
    for (int64_t seen = 0; (seen = ForgetGuests(store, seen));) {
    }
    std::string left;
    for (const Row& row : store.Select("SELECT uid FROM accounts INTERSECT SELECT uid FROM users ORDER BY uid"))
        left += row.Text(0) + " ";
    EXPECT_EQ(left, "friend mail new player ");
    EXPECT_EQ(store.Select("SELECT COUNT(DISTINCT uid) FROM sessions")[0].Number(0), 4);
}
}
}
