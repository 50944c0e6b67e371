// How far a cast flies depends on the swipe and on the hat.

#include "fishing/gear/kit_manager.h"
#include "protocol/kit_messages.h"
#include "tests/game/angler.h"

namespace tidewake {
namespace {

struct CastTest : testing::Test {
    InProcessServer Server;
    ScriptedPlayer Player;
    Angler Fisher{Player};

    void WearHat(const char* effect, uint8_t level) {
        KitManager& kits = Player.Game()->KitManager();
        const KitLoadout& worn = *kits.GetMyLoadout();
        NetworkMessageKitDataUpdate hat;
        hat.Kits = {
            {1000u + level, worn.GetKit(GoodsType::Hat)->GearConfig().HashedId(), {{CRC::CRC16(effect), level}}}};
        kits.OnKitDataUpdate(hat);
        NetworkMessageKitLoadoutUpdate loadout{.ClientID = worn.ClientID(), .Loadout = worn.ToNetwork()};
        loadout.Loadout[GoodsType::Hat] = hat.Kits[0].ID;
        kits.OnKitLoadoutUpdate(loadout);
        EXPECT_EQ(worn.ToNetwork(), loadout.Loadout);
    }
    // Casts with a swipe that moves this many centimetres per frame, up and to the right, or to the left if "side" is
    // -1. Returns how far the hook flies before it hits the water, in world units.
    float Cast(float centimetres, float side) {
        BoatEntity& boat = Fisher.Boat();
        auto isIdle = [&] { return boat.Hook() && !boat.Hook()->IsCasted() && boat.SM().IsIn(BoatStates::Idle); };
        EXPECT_TRUE(Fisher.WaitAtSea(isIdle));
        auto casts = [&] {
            for (int screen = 0; screen < 2; ++screen) { // a chest from a new level opens after the catch screen
                Player.Wait(1);
                EXPECT_TRUE(Fisher.TakeRewards());
            }
            Vec2 finger{270, 300}, move = Vec2{side, 1}.Normalized() * (centimetres / 2.54f * Finger::ScreenDPI());
            for (; isIdle() && finger.Y < 900; finger += move) DeviceInput::MoveTouch(1, finger), Player.Frame();
            DeviceInput::EndTouch(1);
            return Player.WaitFor([&] { return boat.Hook()->IsCasted(); }, 1);
        };
        EXPECT_TRUE(casts() || casts()); // the results of a contest may open during the first swipe
        float start = boat.Hook()->GetPosition().X;
        EXPECT_TRUE(Player.WaitFor([&] { return boat.Hook()->IsInWater(); }, 5));
        float way = std::abs(boat.Hook()->GetPosition().X - start);
        Fisher.WaitAtSea([&] { return boat.SM().IsIn(BoatStates::PostCollect) || isIdle(); }, true);
        return way;
    }
};

TEST_F(CastTest, AFasterSwipeCastsTheFishingLineFarther) {
    ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin());
    constexpr std::pair<const char*, uint8_t> HATS[] = {{"effectCast1", 1}, {"effectCast5", 5}}; // worst and best
    float before = 0;
    for (auto [effect, level] : HATS) {
        WearHat(effect, level);
        for (float centimetres : {0.1f, 1.2f, 2.5f}) {
            SCOPED_TRACE(effect + (", swipe of " + std::to_string(centimetres)) + " cm per frame");
            float right = Cast(centimetres, 1), left = Cast(centimetres, -1);
            EXPECT_NEAR(left, right, right / 10);
            EXPECT_GT(right, before);
            before = right;
        }
    }

    // In power-saving mode, a frame takes twice as long, so the same swipe moves twice as far per frame.
    float usual = Cast(1, 1);
    FrameRateSetup::SetLowPower(true);
    EXPECT_NEAR(Cast(2, 1), usual, usual / 10);
    FrameRateSetup::SetLowPower(false);
}

}
}
