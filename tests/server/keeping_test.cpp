// What guards the database: against a second server, against damage, and against a bad day.

#include "engine/device/files.h"
#include "engine/log.h"
#include "server/daily_copy.h"
#include "server/folder_lock.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

namespace tidewake::server {
namespace {

namespace fs = std::filesystem;

struct KeepingTest : testing::Test {
    LogCapture Log;
    std::string Folder = Files::DataFolder() + "/keeping-" + std::to_string(getpid()), Path = Folder + "/server.db";

    KeepingTest() { fs::create_directories(Folder); }
    ~KeepingTest() override { fs::remove_all(Folder); }

    std::string Refusal(auto open) {
        try {
            open();
        } catch (const StoreError& error) {
            return error.what();
        }
        return "";
    }
    void Damage() { // in the middle, where the beginning doesn't show it
        std::fstream file(Path, std::ios::in | std::ios::out | std::ios::binary);
        file.seekp(std::streamoff(fs::file_size(Path) / 2 / 4096 * 4096));
        file << std::string(4096, 'x');
    }
    std::vector<std::string> Copies() {
        std::vector<std::string> names;
        for (auto& file : fs::directory_iterator(Folder))
            if (std::string name = file.path().filename(); name.starts_with("copy-")) names.push_back(name);
        std::ranges::sort(names);
        return names;
    }
};

TEST_F(KeepingTest, AFolderHasOneServer) {
    auto lock = [this] { FolderLock second(Folder); };
    {
        FolderLock first(Folder);
        EXPECT_NE(Refusal(lock).find("A server is running in " + Folder), std::string::npos);
    }
    EXPECT_EQ(Refusal(lock), "");
}

TEST_F(KeepingTest, WhoOnlyReadsTogetherLocksNobodyOut) {
    Store first(Path), second(Path);
    auto count = [](Store& store) { return store.Select("SELECT COUNT(*) FROM aliases")[0].Number(0); };
    first.Together([&] {
        EXPECT_EQ(count(first), 0);
        second.Change("INSERT INTO aliases VALUES ('a', 'ann')");
        first.Change("INSERT INTO aliases VALUES ('b', 'ben')");
        EXPECT_EQ(count(second), 1);
    });
    EXPECT_EQ(count(second), 2);
    EXPECT_THROW(first.Together([&] {
        first.Change("DELETE FROM aliases");
        throw std::runtime_error("second thoughts");
    }),
                 std::runtime_error);
    EXPECT_EQ(count(second), 2);
}

TEST_F(KeepingTest, TheLastThreeDaysAreKeptAndLeadBackFromDamage) {
    for (const char* day : {"2001-01-01", "2001-01-02", "2001-01-03"})
        std::ofstream(Folder + "/copy-" + day + ".db") << "old";
    {
        Store store(Path);
        store.Together([&] {
            for (int i = 0; i < 1000; ++i)
                store.Change("INSERT INTO aliases VALUES (?, 'ann')", {"alias" + std::to_string(i)});
        });
        DailyCopy(Folder).Make();
    }
    std::vector<std::string> copies = Copies();
    ASSERT_EQ(copies.size(), 3u);
    EXPECT_EQ(copies[0], "copy-2001-01-02.db");

    Damage();
    EXPECT_NE(Refusal([this] { Store store(Path); }).find("rename the newest copy-*.db"), std::string::npos);
    std::string latest = Folder + "/" + copies[2];
    fs::rename(latest, Folder + "/kept");
    DailyCopy(Folder).Make(); // takes no copy of what is damaged, and no older one away
    EXPECT_EQ(Copies().size(), 2u);
    EXPECT_TRUE(Log.Has("There is no copy of today's database"));

    std::ofstream(Path) << "not even a database, though long enough for one";
    EXPECT_NE(Refusal([this] { Store store(Path); }).find("is damaged"), std::string::npos);

    for (const char* end : {"", "-wal", "-shm"}) fs::remove(Path + end);
    fs::rename(Folder + "/kept", Path);
    EXPECT_EQ(Store(Path).Select("SELECT COUNT(*) FROM aliases")[0].Number(0), 1000);
}

}
}
