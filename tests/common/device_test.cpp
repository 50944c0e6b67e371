#include "common/device_util.h"
#include "common/dynamic_link_util.h"
#include "common/file_util.h"
#include "common/mathfx.h"
#include "common/metronome.h"
#include "engine/clock.h"
#include "engine/device/files.h"
#include "engine/log.h"
#include "engine/net/server_loop.h"
#include "engine/scene.h"
#include "tests/own_address.h"
#include "tests/own_folder.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <set>
#include <thread>

namespace tidewake {
namespace {

class Holder : public Component {};

TEST(PreferencesTest, KeepsCommittedValuesAndRecoversFromDamagedFiles) {
    LogCapture log;
    Preferences::SetString("name", "Mäx \"1\"");
    Preferences::SetInt("count", -3);
    Preferences::SetInt("gone", 1);
    Preferences::DeleteKey("gone");
    Preferences::Commit();
    Preferences::SetInt("count", 9); // never committed
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetString("name"), "Mäx \"1\"");
    EXPECT_EQ(Preferences::GetInt("count"), -3);
    EXPECT_FALSE(Preferences::HasKey("gone"));

    std::string path = Files::DataFolder() + "/preferences.json";
    ASSERT_TRUE(Files::Write(path, Files::Read(path)->substr(0, 20)));
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("count", 5), 5);
    EXPECT_EQ(log.Count(LogLevel::Warning), 1);
    std::string reason;
    EXPECT_FALSE(Files::Write("/proc/nowhere/file", "x", &reason));
    EXPECT_FALSE(reason.empty());

    Files::Delete(path);
    std::filesystem::create_directories(path + "/in the way");
    Preferences::SetInt("late", 1);
    EXPECT_FALSE(Preferences::Commit() || Preferences::Commit());
    std::filesystem::remove_all(path);
    EXPECT_TRUE(Preferences::Commit()); // retries the change that could not be written
    EXPECT_TRUE(Files::Exists(path));
    Files::Delete(path);
    Preferences::Reload();
}

TEST(FilesTest, DeletesOnlyTheTemporaryFilesOfProcessesThatHaveEnded) {
    std::string folder = Files::DataFolder() + "/drafts", mine = folder + "/a.json.draft." + std::to_string(getpid()),
                copy = folder + "/server.db.20261231"; // a copy that somebody has made by hand
    for (const std::string& path :
         {folder + "/at-1.2.3.4/a.json.draft.999999999", folder + "/a.json", folder + "/1", mine, copy})
        Files::Write(path, "x");
    Files::DeleteDrafts(folder);
    std::set<std::string> left;
    for (auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file()) left.insert(file.path());
    EXPECT_EQ(left, (std::set<std::string>{mine, copy, folder + "/a.json", folder + "/1"}));
    std::filesystem::remove_all(folder);
}

TEST(PhotoTest, LoadsSavedPhotosAndIgnoresUnreadableOnes) {
    Image image{8, 8, std::vector<uint8_t>(256, 200)};
    FileUtil::SaveTexture(image, "adventure fish");
    ASSERT_TRUE(FileUtil::HasTexture("adventure fish"));
    EXPECT_EQ(FileUtil::LoadTexture("adventure fish")->Width, 8);
    LogCapture log;
    Files::Write(FileUtil::GetDefaultTexturePath("broken"), "no picture");
    EXPECT_FALSE(FileUtil::LoadTexture("broken") || FileUtil::LoadTexture("none"));
    EXPECT_EQ(log.Count(LogLevel::Warning), 0);
    std::filesystem::create_symlink("/proc/self/mem", FileUtil::GetDefaultTexturePath("unreadable"));
    EXPECT_FALSE(FileUtil::LoadTexture("unreadable"));
    EXPECT_EQ(log.Count(LogLevel::Warning), 1);
}

TEST(PhotoTest, NeverOverwritesFilesInOtherFolders) {
    std::string other = Files::DataFolder() + "/other/mine";
    Files::Write(other, "mine");
    FileUtil::SaveTexture({8, 8, std::vector<uint8_t>(256, 200)}, std::string("other/mine\0-fish", 16));
    EXPECT_TRUE(Files::Read(other) == "mine"); // EXPECT_EQ would print a whole photo
}

TEST(RemoteFileTest, EachDownloadCallsBackOnce) {
    std::string address = OwnAddress(), base = "http://" + address + ":18081", silent = "http://" + address + ":18082/";
    ServerLoop server, sleeping;
    server.ListenHttp(address, 18081, [](const ServerRequest& r) {
        return r.Target == "/file"    ? ServerAnswer{200, "bytes"}
               : r.Target == "/empty" ? ServerAnswer{204}
                                      : ServerAnswer{404};
    });
    sleeping.ListenHttp(address, 18082, [](const ServerRequest&) { return ServerAnswer{}; }); // its loop never runs
    std::thread thread([&] { server.Run(); });

    Scene scene;
    auto& loader = NewChild<RemoteFileLoader>(scene.Root());
    std::map<std::string, std::string> answers;
    for (std::string url : {base + "/file", base + "/none", silent})
        loader.GetRemoteFile(
            url, [&, url](std::string bytes) { answers[url] += bytes; },
            [&, url](long status, std::string reason) { answers[url] += std::to_string(status) + " " + reason; });
    EXPECT_TRUE(answers.empty());
    for (int i = 0; i < 1000 && answers.size() < 2; ++i) {
        scene.RunFrame(0.001);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    server.Stop();
    thread.join();
    Clock::Hold();
    for (int i = 0; i < 35; ++i) {
        scene.RunFrame(0.1);
        Clock::Turn(0.1);
    }
    Clock::SetRate(1);
    EXPECT_EQ(answers[base + "/file"], "bytes");
    EXPECT_EQ(answers[base + "/none"], "404 Unexpected response code: 404");
    EXPECT_EQ(answers[silent], "0 Request timeout");
}

TEST(MetronomeTest, ARepeatingTimerKeepsItsRateAtLowFrameRates) {
    Clock::Hold();
    Scene scene;
    auto& holder = NewChild<Holder>(scene.Root());
    int ticks = 0;
    TaskHandle fast = holder.Start(Metronome::PreciseLoopCR(100, [&] { ++ticks; }));
    EXPECT_EQ(ticks, 1);
    for (int i = 0; i < 90; ++i) {
        scene.RunFrame(0.0035);
        Clock::Turn(0.0035);
    }
    EXPECT_NEAR(ticks, 31, 2);

    fast.Stop();
    ticks = 0;
    holder.Start(Metronome::PreciseLoopCR(10, [&] { ++ticks; }));
    for (int i = 0; i < 120; ++i) { // ten seconds of a slow phone
        scene.RunFrame(1 / 12.0);
        Clock::Turn(1 / 12.0);
    }
    Clock::SetRate(1);
    EXPECT_NEAR(ticks, 100, 2);

    int done = 0;
    bool skip = false;
    ComponentExtension::After(holder, TimeMode::GameTime, 5, [&] { ++done; }, [&] { return skip; });
    scene.RunFrame(0.01);
    skip = true;
    scene.RunFrame(0.01);
    EXPECT_EQ(done, 1);
    Duration none(scene, 0, TimeMode::RealTime);
    EXPECT_TRUE(none.Value01() == 0 && !none.IsDone());
    scene.RunFrame(0.01);
    EXPECT_TRUE(none.IsDone());
}

TEST(DeviceTest, OpensOnlyWebAndMailAddresses) {
    // A fake xdg-open that succeeds for one page only
    std::string folder = Files::DataFolder(), opened = folder + "/opened";
    ASSERT_TRUE(
        Files::Write(folder + "/xdg-open", "#!/bin/sh\necho \"$1\" >> \"${0%/*}/opened\"\n[ \"$1\" = https://good ]"));
    std::filesystem::permissions(folder + "/xdg-open", std::filesystem::perms::owner_all);
    std::string path = std::getenv("PATH");
    setenv("PATH", (folder + ":" + path).c_str(), 1);
    LogCapture log;
    Scene scene;
    auto& asker = NewChild<Holder>(scene.Root());
    int failed = 0;
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "https://a b", "-h", "ftp://x", "",
                                "https://good", "https://gone"})
        DeviceUtil::OpenLink(asker, address, [&] { ++failed; });
    for (int i = 0; i < 1000 && (failed < 7 || Files::Read(opened).value_or("").size() < 26); ++i) {
        scene.RunFrame(0.001);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    EXPECT_EQ(failed, 7);
    EXPECT_EQ(Files::Read(opened)->size(), 26) << *Files::Read(opened);
    EXPECT_EQ(log.Count(LogLevel::Warning), 7);
    setenv("PATH", path.c_str(), 1);
    EXPECT_TRUE(DynamicLinkUtil::CreateLongDynamicLink("addfriend", "a/b").ends_with("/addfriend/a%2Fb"));
    EXPECT_EQ(ColorUtil::ParseToHexa(ColorUtil::Parse("#12abEF")), "#12ABEF");
    EXPECT_NEAR(Mathfx::LogValue01(0, 10, 0.1f), 5, 1e-5);
}

}
}
