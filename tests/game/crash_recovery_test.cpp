// Kills client and server together at random moments. After the next start, the client's files are intact, and
// everything that the server has confirmed is still there.

#include "economy/shop/shop_menu_controller.h"
#include "engine/random.h"
#include "gamedata/game_databases.h"
#include "tests/game/angler.h"
#include "tests/game/player_totals.h"

#include <iostream>
#include <sys/prctl.h>

namespace tidewake {
namespace {

// A second process of this program, which fishes, sells and buys until it is killed, and prints what the player owns.
class ClientProcess {
public:
    ClientProcess(const std::string& folder, int life) : _notes(folder + "/notes.txt") {
        std::vector<std::string> settings{"TIDEWAKE_DATA=" + folder, "TIDEWAKE_PLAYS=1",
                                          "TIDEWAKE_OWN_ADDRESS=" + OwnAddress(),
                                          // With the same seed, all processes would create the same tokens.
                                          "TIDEWAKE_SEED=" + std::to_string(life)};
        for (char** setting = environ; *setting; ++setting)
            if (!std::string_view(*setting).starts_with("TIDEWAKE_DATA=")) settings.push_back(*setting);
        std::vector<char*> environment;
        for (std::string& setting : settings) environment.push_back(setting.data());
        environment.push_back(nullptr);
        std::string program = "/proc/self/exe", filter = "--gtest_filter=CrashRecoveryTest.*";
        char* arguments[] = {program.data(), filter.data(), nullptr};
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, _notes.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        posix_spawn_file_actions_adddup2(&actions, STDOUT_FILENO, STDERR_FILENO);
        EXPECT_EQ(posix_spawn(&_process, program.c_str(), &actions, nullptr, arguments, environment.data()), 0);
        posix_spawn_file_actions_destroy(&actions);
    }
    ~ClientProcess() { Kill(); }
    void Kill() {
        if (!_process) return;
        kill(_process, SIGKILL);
        waitpid(std::exchange(_process, 0), nullptr, 0);
    }
    std::string Notes() const { return Files::Read(_notes).value_or(""); }
    bool WaitFor(const std::string& note, int seconds) const {
        for (int i = 0; i < seconds * 20 && Notes().find(note) == std::string::npos; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
        return Notes().find(note) != std::string::npos;
    }
    // Returns the numbers after the last note of this kind, if there is one.
    std::optional<PlayerTotals> Last(const std::string& note) const {
        std::string notes = Notes();
        notes.resize(notes.rfind('\n') + 1); // the last line may be incomplete
        size_t place = notes.rfind(note);
        PlayerTotals totals;
        if (place == std::string::npos ||
            std::sscanf(notes.c_str() + place + note.size(), "%ld %ld %ld %ld %ld %ld %ld %ld", &totals.Coins,
                        &totals.Cash, &totals.Baits, &totals.Passes, &totals.Gear, &totals.XP, &totals.Chests,
                        &totals.Fish) != 8)
            return {};
        return totals;
    }

private:
    std::string _notes;
    pid_t _process = 0;
};

void Play() {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    InProcessServer server;
    ScriptedPlayer player(false, false);
    Angler angler(player);
    auto note = [&](const char* what) {
        PlayerTotals totals = PlayerTotals::Shown(*player.Game());
        std::cout << what;
        for (int64_t value :
             {totals.Coins, totals.Cash, totals.Baits, totals.Passes, totals.Gear, totals.XP, totals.Chests})
            std::cout << value << " ";
        std::cout << angler.Catches << std::endl;
    };
    player.WaitFor([&] { return player.IsInRoom() || player.FindButton("txt_registrationLoginGuest"); });
    if (!player.IsInRoom()) {
        std::cout << "a new player" << std::endl;
        ASSERT_TRUE(player.SignInAsGuest());
    }
    ASSERT_TRUE(angler.Begin());
    note("at sea: ");
    const ProductConfig* squid = player.Game()->Databases().ProductDB().GetConfig("productBaitSquid");
    while (angler.Land()) {
        note("caught: "); // confirmed by the server, but not shown on the screen yet
        ASSERT_TRUE(angler.TakeRewards());
        if (PlayerTotals::Shown(*player.Game()).Coins >= squid->Cost.Amount) angler.Menus().Shop().BuyProduct(*squid);
    }
    FAIL() << "The player can no longer catch fish";
}

TEST(CrashRecoveryTest, SavedFilesAndConfirmedProgressSurviveIfTheGameProcessIsKilled) {
    if (std::getenv("TIDEWAKE_PLAYS")) return Play();
    std::string folder = Files::DataFolder() + "/victim-" + std::to_string(getpid()), server = folder + "/server";
    std::filesystem::create_directories(folder);
    int rounds = std::getenv("TIDEWAKE_LONG") ? 25 : 4, catches = 0, early = 0, photos = 0;
    PlayerTotals kept;
    int64_t closed = 0; // chests that were won but not opened yet; they contain gear
    for (int round = 0; round <= rounds; ++round) {
        ClientProcess player(folder, round);
        if (round % 3 == 2 && round < rounds) { // kill the client while it starts
            std::this_thread::sleep_for(std::chrono::duration<float>(Random::Global().Float(0, 3)));
            ++early;
        } else {
            ASSERT_TRUE(player.WaitFor("at sea: ", 60)) << "The client does not get to the sea:\n" << player.Notes();
            PlayerTotals found = *player.Last("at sea: ");
            // Don't count gear from chests that have opened since the last kill.
            found.Gear -= std::clamp<int64_t>(found.Gear - kept.Gear, 0, closed);
            if (round) EXPECT_EQ(found, kept) << "Start " << round << " does not show what the server has stored";
            if (round < rounds) std::this_thread::sleep_for(std::chrono::duration<float>(Random::Global().Float(0, 3)));
        }
        player.Kill();
        EXPECT_EQ(player.Notes().find("a new player") == std::string::npos, round > 0)
            << "Start " << round << ": only the first one must create an account";
        for (const char* complaint : {"damaged", "cannot be read", "Cannot", "Failure", "Sanitizer"})
            EXPECT_EQ(player.Notes().find(complaint), std::string::npos) << player.Notes();

        for (auto& file : std::filesystem::recursive_directory_iterator(folder))
            if (file.path().extension() == ".jpg") {
                EXPECT_TRUE(DecodeImage(*Files::Read(file.path()))) << "Damaged photo: " << file.path();
                ++photos;
            }

        PlayerTotals before = std::exchange(kept, PlayerTotals::Kept(server));
        closed = server::Store(server + "/server.db")
                     .Select("SELECT SUM(amount) FROM goods WHERE type = ?", {int(GoodsType::Chest)})[0]
                     .Number(0);
        if (auto caught = player.Last("caught: ")) {
            EXPECT_GE(kept.Fish, before.Fish + caught->Fish);
            EXPECT_LE(kept.Fish, before.Fish + caught->Fish + 1);
            EXPECT_GT(kept.XP, before.XP);
            catches += int(caught->Fish);
        }
        if (!round) {
            PlayerTotals::Give(server, 200000);
            kept = PlayerTotals::Kept(server);
        }
    }
    std::cout << "The client was killed " << rounds << " times, " << early << " of them while it started. It caught "
              << catches << " fish. A photo was found " << photos << " times.\n";
    std::filesystem::remove_all(folder);
}

}
}
