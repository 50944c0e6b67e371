// Plays many fights, because the numbers in the game data alone don't show whether letting go of the line is worth it.

#include "common/crc.h"
#include "fishing/fish/fish_animator.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/hook/fishing_line_controller.h"
#include "server/store.h"
#include "tests/game/angler.h"

namespace tidewake {
namespace {

struct FightTest : testing::Test {
    static constexpr int FIGHTS = 12;

    LogCapture Log;
    InProcessServer Server{1};
    ScriptedPlayer Player;
    Angler Fisher{Player};

    // The player has starter gloves and a starter reel, but a rod and bait for legendary fish.
    void SetUp() override {
        ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin());
        Player.End();
        server::Store kept(Server.Folder() + "/server.db");
        kept.Change("UPDATE users SET last_stage = 'gameStageAdventure1'");
        kept.Change("UPDATE kits SET effects = ? WHERE id IN (SELECT kit FROM worn WHERE slot = ?)",
                    {std::to_string(CRC::CRC16("effectAttack5")) + ":5 ", int(GoodsType::Rod)});
        kept.Change("INSERT INTO goods (uid, type, id, amount) SELECT uid, ?, ?, 1000 FROM users",
                    {int(GoodsType::Bait), CRC::CRC16("baitCrown")});
        Player.Begin();
        ASSERT_TRUE(Fisher.Begin()) << Log.Text();
        Player.Game()->ClientContext().SendBaitEquip(CRC::CRC16("baitCrown"));
    }

    struct Result {
        int Landed = 0, Lost = 0;
        double Seconds = 0; // duration of all fights
    };
    Result Fight(bool letsGo) {
        constexpr int REACTION = 15; // in frames
        constexpr float CALM = 0.7f; // share of the meter below which the player reels again
        Result result;
        for (int i = 0; i < FIGHTS && Fisher.TakeRewards() && Fisher.WaitForBite(); ++i) {
            int landed = Fisher.Catches, lost = Fisher.Breaks;
            double start = Player.TestScene().Time().Game;
            std::deque<float> seen(REACTION);
            bool reels = true;
            Player.WaitFor([&] {
                HookEntity* hook = Fisher.Boat().Hook();
                FishingLineController* line = hook ? hook->LineController() : nullptr;
                seen.push_back(line ? line->TensionValue01() : 0);
                reels = !letsGo || seen.front() < (reels ? 1 : CALM);
                seen.pop_front();
                reels ? DeviceInput::MoveTouch(1, {270, 250}) : DeviceInput::EndTouch(1);
                return Fisher.Catches > landed || Fisher.Breaks > lost;
            });
            DeviceInput::EndTouch(1);
            result.Landed += Fisher.Catches - landed;
            result.Lost += Fisher.Breaks - lost;
            result.Seconds += Player.TestScene().Time().Game - start;
            Player.Wait(0.2);
        }
        return result;
    }
};

TEST_F(FightTest, StrongFishAreLandedByPlayersWhoLetGoWhenTheMeterIsFull) {
    Result holds = Fight(false), letsGo = Fight(true);
    EXPECT_GE(holds.Lost, FIGHTS / 3);
    EXPECT_GE(letsGo.Landed, FIGHTS * 3 / 4);
    EXPECT_LE(letsGo.Seconds, FIGHTS * 30);
}

TEST_F(FightTest, PowerSavingModeChangesNeitherTheSpeedOfTheBoatNorTheStrengthOfTheLine) {
    float ways[2];
    for (bool savesPower : {false, true}) {
        FrameRateSetup::SetLowPower(savesPower);
        ASSERT_TRUE(Fisher.TakeRewards());
        float start = Fisher.Boat().Position().X;
        DeviceInput::MoveTouch(1, {savesPower ? 40.f : 500.f, 250}); // back to the left the second time
        Player.Wait(1);
        DeviceInput::EndTouch(1);
        Player.Wait(2); // until the boat has stopped
        ways[savesPower] = std::abs(Fisher.Boat().Position().X - start);
    }
    EXPECT_NEAR(ways[true], ways[false], ways[false] / 10);
    constexpr double LONGEST = 4; // average seconds per fight if the player never lets go
    EXPECT_LT(Fight(false).Seconds, FIGHTS * LONGEST);
    FrameRateSetup::SetLowPower(false);
}

TEST_F(FightTest, TheMouthOfAThrashingFishStaysOnTheLine) {
    ASSERT_TRUE(Fisher.WaitForBite());
    auto* fish = dynamic_cast<FishEntity*>(Fisher.Boat().Hook()->HookedEntity());
    ASSERT_TRUE(fish);
    Player.Wait(0.6);
    Vec2 mouth = fish->Animator().Object().ToWorld(fish->Animator().Mouth()).XY();
    EXPECT_LT((mouth - fish->MouthPivot().WorldPosition().XY()).Length(), 0.01f);
}

}
}
