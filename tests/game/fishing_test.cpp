// The game as it is played: a finger on the glass, the real server behind, and somebody else at sea.

#include "app/entities/entity_manager.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "economy/player_goods_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/boat/boat_states.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/hook/hook_entity.h"
#include "tests/game/scripted_player.h"

namespace tidewake {
namespace {

struct Angler : Tracked {
    LogCapture Log;
    server::ServerProcess Server{OwnAddress(), {"--players", "1", "--speed", "4"}};
    ScriptedPlayer Player;
    int Casts = 0, Bites = 0, Catches = 0, Breaks = 0, OthersCasts = 0, OthersBites = 0;

    void Watch() {
        std::function<void(const EntityMessage&)> count = [this](const EntityMessage& message) {
            if (auto* cast = message.As<EMHookCasted>()) ++(cast->Boat->IsMaster() ? Casts : OthersCasts);
            if (auto* bite = message.As<EMFishHooked>()) ++(bite->Hook->IsMaster() ? Bites : OthersBites);
            if (auto* caught = message.As<EMFishCollected>(); caught && caught->Boat->IsMaster()) ++Catches;
            if (auto* broken = message.As<EMLineBreak>(); broken && broken->Boat->IsMaster()) ++Breaks;
        };
        Player.Game()->EntityManager().Events().EntityMessageEvent.Join(*this, count);
    }
    BoatEntity& Boat() {
        if (!Player.Game()) throw std::runtime_error("The session was lost: " + Log.Text());
        return *Player.Game()->GameplayManager().PlayerBoat();
    }
    bool WaitForBite() {
        int before = Bites;
        for (int i = 0; i < 10 && Bites == before; ++i) {
            if (!Player.WaitFor([&] { return Boat().Hook() && Boat().SM().IsIn(BoatStates::Idle); })) return false;
            Player.Swipe({200, 500}, {400, 340});
            Player.WaitFor([&] { return Bites > before || Boat().SM().IsIn(BoatStates::Idle); }, 40);
        }
        return Bites > before;
    }
};

struct FishingTest : testing::Test {
    FishingTest() { Clock::SetRate(4); }
    ~FishingTest() override { Clock::SetRate(1); }
};

TEST_F(FishingTest, APlayerMovesCastsLandsAFishLosesOneAndGoesOn) {
    Angler angler;
    ScriptedPlayer& player = angler.Player;
    ASSERT_TRUE(player.SignInAsGuest());
    ASSERT_TRUE(player.WaitFor([&] {
        BoatEntity* boat = player.Game()->GameplayManager().PlayerBoat();
        return boat && boat->SM().IsIn(BoatStates::Idle);
    }));
    angler.Watch();

    // A still finger to the right of the boat
    float x = angler.Boat().Position().X;
    DeviceInput::MoveTouch(1, {500, 600});
    player.Wait(1);
    DeviceInput::EndTouch(1);
    EXPECT_GT(angler.Boat().Position().X, x + 1);

    while (!angler.Catches && angler.Breaks < 8) {
        ASSERT_TRUE(angler.WaitForBite());
        int ended = angler.Catches + angler.Breaks;
        DeviceInput::MoveTouch(1, {270, 700}); // reels, whatever the fish does
        player.WaitFor([&] { return angler.Catches + angler.Breaks > ended; });
        DeviceInput::EndTouch(1);
        player.Wait(0.2);
    }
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
    // The server counts as the client does: on the next cast it tells all amounts.
    player.WaitFor([&] { return angler.Boat().SM().IsIn(BoatStates::Idle); }, 20);
    player.Wait(6);
    int casts = angler.Casts;
    for (int i = 0; i < 5 && angler.Casts == casts; ++i) {
        player.Swipe({200, 500}, {400, 340});
        player.Wait(1.5f);
    }
    EXPECT_GT(player.Game()->Player().GoodsManager().GetLoot(LootID::Coin).Amount, 100);
    EXPECT_EQ(angler.Log.Text().find("has a delta"), std::string::npos) << angler.Log.Text();
    for (BoatEntity* boat : player.Game()->EntityManager().GetEntitiesByType<BoatEntity>())
        EXPECT_TRUE(boat->Hook() && boat->Fisher()) << boat->IsMaster();
}

}
}
