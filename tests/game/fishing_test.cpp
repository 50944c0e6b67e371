// The game as it is played: a finger on the glass, the real server behind, and somebody else at sea.

#include "app/session/player_context.h"
#include "economy/player_goods_manager.h"
#include "economy/player_level_manager.h"
#include "fishing/fish/fish_entity.h"
#include "tests/game/angler.h"

namespace tidewake {
namespace {

struct FishingTest : testing::Test {
    LogCapture Log;
    server::ServerProcess Server{OwnAddress(), {"--players", "1", "--speed", "4"}};
    ScriptedPlayer player;
    Angler angler{player};

    FishingTest() { Clock::SetRate(4); }
    ~FishingTest() override { Clock::SetRate(1); }
};

TEST_F(FishingTest, APlayerMovesCastsLandsAFishLosesOneAndGoesOn) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());

    // A still finger to the right of the boat
    float x = angler.Boat().Position().X;
    DeviceInput::MoveTouch(1, {500, 600});
    player.Wait(1);
    DeviceInput::EndTouch(1);
    EXPECT_GT(angler.Boat().Position().X, x + 1);

    ASSERT_TRUE(angler.Land());
    EXPECT_TRUE(angler.TakeRewards());
    EXPECT_EQ(angler.Catches, 1);

    ASSERT_TRUE(angler.WaitForBite());
    int broken = angler.Breaks;
    auto* fish = dynamic_cast<FishEntity*>(angler.Boat().Hook()->HookedEntity());
    ASSERT_TRUE(fish);
    fish->HandleHookEscape();
    EXPECT_EQ(angler.Breaks, broken + 1);
    EXPECT_TRUE(angler.WaitForBite());

    // Meanwhile the other has fished too.
    EXPECT_TRUE(player.WaitFor([&] { return angler.OthersCasts && angler.OthersBites; }, 120));
    for (BoatEntity* boat : player.Game()->EntityManager().GetEntitiesByType<BoatEntity>())
        EXPECT_TRUE(boat->Hook() && boat->Fisher()) << boat->IsMaster();
}

// What the player sees is what the server has written down, also when the line was cut between a catch and its sale.
TEST_F(FishingTest, TenCatchesPayWhatTheServerBooks) {
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    auto books = [&] {
        PlayerContext& mine = player.Game()->Player();
        std::string text = std::to_string(mine.LevelManager().GetXP());
        for (const GoodsItem& item : mine.GoodsManager().FilterGoodsType(GoodsType::Loot))
            text += " " + item.ToString();
        for (const GoodsItem& item : mine.GoodsManager().FilterGoodsType(GoodsType::Bait))
            text += " " + item.ToString();
        return text;
    };
    for (int fish = 1; fish <= 10; ++fish) {
        ASSERT_TRUE(angler.Land()) << fish;
        if (fish == 4 || fish == 7) { // the client goes down with the photo on the screen
            player.StartAgain();
            ASSERT_TRUE(angler.Begin()) << fish;
        }
        ASSERT_TRUE(angler.TakeRewards()) << fish;
    }
    std::string seen = books();
    player.StartAgain();
    ASSERT_TRUE(angler.Begin());
    EXPECT_EQ(seen, books());
    EXPECT_EQ(Log.Text().find("has a delta"), std::string::npos) << Log.Text();
}

}
}
