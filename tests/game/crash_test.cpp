// A crash is reported to the server by the next start that can reach it.

#include "engine/device/crash_report.h"
#include "tests/game/scripted_player.h"

namespace tidewake {
namespace {

TEST(CrashTest, TheNextStartThatFindsTheServerTellsIt) {
    InProcessServer server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    // Crash with SIGABRT: unlike SIGSEGV, sanitizers leave this signal to the game.
    EXPECT_EXIT((CrashReport::Watch("Tidewake 7"), std::abort()), testing::KilledBySignal(SIGABRT), "");
    ASSERT_TRUE(Files::Exists(CrashReport::Path()));

    server.End();
    player.StartAgain();
    player.Wait(1);
    EXPECT_TRUE(Files::Exists(CrashReport::Path()));

    server.Start();
    player.StartAgain();
    EXPECT_TRUE(player.WaitFor([&] { return !Files::Exists(CrashReport::Path()); }));
    player.StartAgain();
    EXPECT_TRUE(player.WaitFor([&] { return player.IsInRoom(); }));
    server::Store store(server.Folder() + "/server.db");
    auto reports = store.Select("SELECT report, (SELECT uid FROM users) FROM crashes");
    ASSERT_EQ(reports.size(), 1u);
    const std::string& report = reports[0].Text(0);
    EXPECT_TRUE(report.starts_with("Tidewake 7, user " + reports[0].Text(1) + ", signal 6\n")) << report;
    EXPECT_NE(report.find("CrashTest_TheNextStart"), std::string::npos) << report; // names the function that crashed
}

}
}
