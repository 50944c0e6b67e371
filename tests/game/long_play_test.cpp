// Plays for a few minutes, and checks that nothing leaks or piles up, that no warning is repeated, and that the player
// owns the same after a restart.
//
// TIDEWAKE_LONG=1 plays for half an hour of game time, prints figures and, in a release build, checks memory.

#include "app/session/player_context.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/levels/player_level_manager.h"
#include "tests/game/angler.h"

namespace tidewake {
namespace {

// Returns the warnings and errors that were logged more than once, ignoring the numbers in them.
std::string Repeated(const std::string& log) {
    std::map<std::string, int> counts;
    std::istringstream lines(log);
    for (std::string line; std::getline(lines, line);) {
        if (!line.starts_with("W ") && !line.starts_with("E ")) continue;
        std::erase_if(line, [](char c) { return c >= '0' && c <= '9'; });
        ++counts[line];
    }
    std::string all;
    for (auto& [line, count] : counts)
        if (count > 1) all += std::to_string(count) + " times " + line + "\n";
    return all;
}

struct LongPlayTest : testing::Test {
    bool IsLong = std::getenv("TIDEWAKE_LONG");
    LogCapture Log;
    InProcessServer Server{7};
    ScriptedPlayer Player;
    Angler Fisher{Player};

    std::string Owned() {
        PlayerContext& mine = Player.Game()->Player();
        std::string text = std::to_string(mine.LevelManager().GetXP());
        for (GoodsType type : {GoodsType::Loot, GoodsType::Bait})
            for (const GoodsItem& item : mine.GoodsManager().FilterGoodsType(type)) text += " " + item.ToString();
        return text;
    }
    void Print(double minute) {
        int objects = 0;
        std::function<void(const SceneObject&)> count = [&](const SceneObject& object) {
            ++objects;
            for (auto& child : object.Children()) count(*child);
        };
        count(Player.TestScene().Root());
        std::printf(
            "%5.1f min: client and server %.1f MB, %d objects, %d casts, %d catches, %d broken lines, %d chests, "
            "%d missions\n",
            minute, ResidentMegabytes(), objects, Fisher.Casts, Fisher.Catches, Fisher.Breaks, Fisher.Chests,
            Fisher.Missions);
        std::fflush(stdout);
    }
};

TEST_F(LongPlayTest, LeaksNothingAndKeepsClientAndServerInAgreement) {
    constexpr double WARM = 5; // minutes until everything has been loaded once
    ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin());
    double start = Clock::Seconds(), memory = 0;
    auto minute = [&] { return (Clock::Seconds() - start) / 60; };
    for (double next = 1; minute() < (IsLong ? 30 : 3);) {
        ASSERT_TRUE(Fisher.Land()) << Log.Text();
        if (Fisher.Catches == 2 || Fisher.Catches == 4) { // the client restarts while the catch screen is open
            Player.StartAgain();
            ASSERT_TRUE(Fisher.Begin());
        }
        ASSERT_TRUE(Fisher.TakeRewards()) << Log.Text();
        ASSERT_TRUE(Fisher.UseBaitChestsAndMissions()) << Log.Text();
        if (!IsLong) continue;
        if (!memory && minute() > WARM) memory = ResidentMegabytes();
        if (minute() > next) Print(next = std::floor(minute()) + 1);
    }
    EXPECT_TRUE(Player.Game()->RewardManager().IsIdle());
    if (memory && !KEEPS_FREED_MEMORY) EXPECT_LT(ResidentMegabytes(), memory + 5);

    std::string seen = Owned();
    Player.StartAgain();
    ASSERT_TRUE(Fisher.Begin());
    EXPECT_EQ(seen, Owned());
    // Bait may differ for a moment, because the client uses it up before the server learns of the cast. Money must
    // always be the same.
    EXPECT_FALSE(Log.Has("sync for Loot")) << Log.Text();
    EXPECT_EQ(Repeated(Log.Text()), "");
}

}
}
