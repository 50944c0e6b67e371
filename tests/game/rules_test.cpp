// Rules of the game that can be tested without a server.

#include "app/session/client_context.h"
#include "app/session/entities/state_interpolator.h"
#include "common/enum_util.h"
#include "engine/device/files.h"
#include "engine/scene.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish_book/player_micro_collection.h"
#include "fishing/fisher/fisher_controller.h"
#include "fishing/gear/kit_manager.h"
#include "fishing/hook/fishing_line_controller.h"
#include "fishing/world/ground.h"
#include "gamedata/game_databases.h"
#include "gamedata/kit_prices.h"
#include "gamedata/signing_key.h"
#include "protocol/kit_messages.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

const GameDatabases& Tables() {
    static GameDatabases tables;
    static bool loaded = SigningKey::Load(Files::GameDataFolder()) && tables.Load(Files::GameDataFolder());
    EXPECT_TRUE(loaded);
    return tables;
}

TEST(RulesTest, ReelingInAStrongFishWhileItFightsBreaksTheFishingLine) {
    const GameStageConfig& stage = *Tables().GameStageDB().GetFirstAdventureGameStage();
    constexpr float TOLERANCE = 60; // fixed steps for which the line withstands too much tension
    struct Case {
        const char* Name;
        LineTension::Fish Fish;
        bool IsReeling, IsExtended;
        int Steps; // until the line breaks; 0: it holds
        LineBreakReason Reason;
    };
    constexpr auto REELING = LineBreakReason::PlayerReeling;
    const Case CASES[] = {
        {"small common fish, always reeled", {1, 1, true}, true, false, 0, REELING},
        {"large common fish, always reeled", {1, 2, true}, true, false, 81, REELING},
        {"uncommon fish, always reeled", {2, 1, true}, true, false, 88, REELING},
        {"legendary fish, always reeled", {5, 1, true}, true, false, 74, REELING},
        {"legendary fish that rests", {5, 1, false}, true, false, 0, REELING},
        {"legendary fish, not reeled", {5, 1, true}, false, false, 0, REELING},
        {"legendary fish, line fully extended", {5, 1, true}, false, true, 74, LineBreakReason::LineFullyExtended},
        {"legendary fish in the air", {5, 1, true, false}, true, false, 0, REELING},
    };
    for (const Case& c : CASES) {
        LineTension line(stage, TOLERANCE);
        int steps = 0;
        while (!line.Broken() && steps < 1000) {
            line.Tick(c.Fish, c.IsReeling, c.IsExtended);
            ++steps;
        }
        EXPECT_EQ(line.Broken() ? steps : 0, c.Steps) << c.Name;
        if (line.Broken()) EXPECT_EQ(line.BrokeReason(), c.Reason) << c.Name;
    }

    // A player who always stops reeling in time never breaks the line.
    LineTension line(stage, TOLERANCE);
    for (int round = 0; round < 20; ++round) {
        for (int i = 0; i < 40; ++i) line.Tick({5, 1, true}, true, false);
        for (int i = 0; i < 120; ++i) line.Tick({5, 1, true}, false, false);
    }
    EXPECT_FALSE(line.Broken());
}

TEST(RulesTest, RemoteObjectsMoveSmoothlyEvenIfSomePositionUpdatesAreLost) {
    Scene scene;
    SceneObject& object = scene.Root().NewChild("Other");
    StateInterpolator states;
    states.Receive({1, 65534, {0, 0}, 350}, 10);
    states.Receive({1, 65535, {1, 0}, 10}, 10.1);
    states.Receive({1, 2, {4, 0}, 10}, 10.45); // after two lost states, and a little late
    auto shownAt = [&](double time) {
        states.Apply(object, time + StateInterpolator::FRAME_OFFSET);
        return object.Position().X;
    };
    EXPECT_NEAR(shownAt(10.05), 0.5, 1e-3);
    EXPECT_NEAR(std::remainder(object.Rotation(), 360.f), 0, 0.1); // from 350 to 10 degrees the short way round
    EXPECT_NEAR(shownAt(10.25), 2.5, 1e-3);
    EXPECT_NEAR(shownAt(10.4), 4, 1e-3);
    EXPECT_NEAR(shownAt(10.45), 4.5, 1e-3);
    EXPECT_NEAR(shownAt(12), 5, 1e-3); // without new states, the object moves on for 0.1 seconds, and then stops
}

TEST(RulesTest, RemoteObjectsDoNotJumpAfterADelayOrIfAnotherClientTakesControl) {
    constexpr float SPEED = 3, FRAME = 1 / 60.f;
    constexpr int BITE = 60, SILENCE = 150, SILENCE_ENDS = 210; // frame numbers; every sixth frame, a state is sent
    Scene scene;
    SceneObject& fish = scene.Root().NewChild("Fish");
    StateInterpolator states;
    std::vector<EntityState> underWay;
    for (int frame = 0; frame < 300; ++frame) {
        double now = 10 + frame * double(FRAME);
        float before = fish.Position().X;
        states.Apply(fish, now);
        float step = fish.Position().X - before;
        if (frame > 24 && frame < SILENCE + 18) EXPECT_NEAR(step, SPEED * FRAME, 1e-3) << "Frame " << frame;
        EXPECT_LT(step, 0.5f) << "Frame " << frame; // after the gap, the fish catches up, but not in one jump
        if (frame % 6) continue;
        // From now on the angler's client sends the states, and numbers them differently.
        if (frame == BITE) states.ChangeSender();
        underWay.push_back({1, uint16_t((frame < BITE ? 700 : 20) + frame / 6), {SPEED * frame * FRAME, 0}, 0});
        if (frame >= SILENCE && frame < SILENCE_ENDS) continue;
        for (auto& state : std::exchange(underWay, {})) {
            states.Receive(state, now);
            states.GlideFrom(fish, now);
        }
    }
    EXPECT_NEAR(fish.Position().X, SPEED * (299 * FRAME - StateInterpolator::FRAME_OFFSET), 0.01f);
}

TEST(RulesTest, CatchesFillTheFishBookAndCompleteItsCollections) {
    const GameDatabases& tables = Tables();
    PlayerFishBook book(tables.FishDB(), tables.FishUpgradeDB());
    const GameStageConfig& stage = *tables.GameStageDB().GetFirstAdventureGameStage();
    PlayerMicroCollection collections(tables.MicroCollectionRewardsDB(), tables.FishDB(), tables.FishFilterDB(), book,
                                      stage.FishFilterID, false);
    uint16_t turtle = CRC::CRC16("fishSeaTurtle");
    book.Sync({{.HashedId = turtle, .Scale = 1.2f, .Count = 1}});
    book.OnFishCaught({turtle, 1.1f, 0});
    EXPECT_FALSE(book.IsNewFish(turtle));
    const MicroCollection& common = *collections.Find("Common");
    for (const FishConfig* fish : common.FishConfigs) {
        EXPECT_FALSE(collections.CanRedeemReward(common));
        book.OnFishCaught({fish->HashedId(), 1.5f, 0});
    }
    EXPECT_EQ(collections.GetRedeemableCollectionId(), "Common");
    EXPECT_EQ(book.ComputeFisherScoreForFishIDs({"fishGoldfish", "fishSardine", "fishSalmon", "fishUnknown"}), 6);
    collections.Set({{Rarity::Common, Rating::A}}, {});
    EXPECT_FALSE(collections.CanRedeemReward(common)); // the next reward needs grade A, but the fish have grade B

    const FishConfig& goldfish = *tables.FishDB().GetConfig("fishGoldfish");
    EXPECT_FALSE(book.IsUpgradable(goldfish));
    book.OnFishCaught({goldfish.HashedId(), 1.1f, 0});
    EXPECT_TRUE(book.IsBestFish(goldfish.HashedId(), 1.5f)); // the smaller goldfish hasn't replaced the best one
    EXPECT_EQ(book.GetCheapestUpgradableFish(), &goldfish);
    book.UpgradeFish(goldfish);
    EXPECT_EQ(book.GetByHashedId(goldfish.HashedId()).Count, 0);
    EXPECT_EQ(book.GetByHashedId(goldfish.HashedId()).Level, 1);
    book.ClearBestEntry(goldfish.HashedId()); // as if the new best had been shown
    book.OnFishCaught({goldfish.HashedId(), 1.5f, 0});
    EXPECT_FALSE(book.IsBestFish(goldfish.HashedId(), 1.5f)); // an equal size is no new best
}

TEST(RulesTest, TheSeaFloorIsAtMostOneUnitAboveOrBelowItsNormalDepth) {
    GroundCurve curve(150, -10, 0.37f);
    ASSERT_EQ(curve.Points().size(), 75u);
    float low = 0, high = -100;
    for (float x = -75; x <= 75; x += 0.5f) {
        float y = curve.GetGroundY({x, -10});
        low = std::min(low, y);
        high = std::max(high, y);
    }
    EXPECT_GE(low, -11);
    EXPECT_LE(high, -9);
    EXPECT_GT(high - low, 1);
    EXPECT_TRUE(GroundCurve(2, -10, 0.37f).Points().empty());
}

// A new hook already hangs from the rod while the fisher is still sad about the last one.
TEST(RulesTest, TheHookStaysAboveTheWaterDuringTheCharactersSadAnimation) {
    constexpr float STEP = 0.05f, DRAUGHT = 0.3f, HOOK = 0.6f; // STEP in seconds, the others in world units
    for (const GearConfig* boat : Tables().GearDB().GetConfigs(GoodsType::Boat)) {
        Scene scene;
        BoatHull hull = BoatHull::Create(scene.Root(), *boat);
        hull.Pivot->SetPosition({0, -DRAUGHT});
        FisherController& fisher = FisherController::Create(nullptr, *hull.FisherAnchor, {});
        fisher.SetRod(nullptr);
        fisher.SetAnimationState(FisherAnimationState::sad);
        float lowest = 10;
        for (float time = 0; time < 2.2f; time += STEP) {
            scene.RunFrame(STEP);
            lowest = std::min(lowest, fisher.RodTip()->WorldPosition().Y);
        }
        EXPECT_GT(lowest, HOOK) << "The hook hangs in the water under " << boat->Id;
    }
}

// If the tip of the rod moved with the fisher, each touch of the screen would tug at the hook.
TEST(RulesTest, TheTipOfTheRodStaysStillWhileTheCharacterPullsTheFishingLine) {
    using enum FisherAnimationState;
    Scene scene;
    FisherController& fisher = FisherController::Create(nullptr, scene.Root(), {});
    fisher.SetRod(nullptr);
    Vec3 rest = fisher.RodTip()->WorldPosition();
    for (FisherAnimationState state : {normal, struggle, normal, dash, normal}) {
        fisher.SetAnimationState(state);
        for (int i = 0; i < 30; ++i) {
            scene.RunFrame(1 / 60.0);
            EXPECT_LT((fisher.RodTip()->WorldPosition() - rest).XY().Length(), 0.25f)
                << "The rod's tip moves in the pose " << EnumUtil::Name(state);
        }
    }
}

TEST(RulesTest, TheClientShowsTheGearThatTheServerSends) {
    LogCapture log;
    Scene scene;
    KitManager kits(1, NewChild<ClientContext>(scene.Root()), Tables());
    int received = 0, updated = 0;
    Tracked listener;
    kits.Events().KitReceivedEvent.Join(listener, [&](Kit&) { ++received; });
    kits.Events().KitUpdatedEvent.Join(listener, [&](Kit&) { ++updated; });
    auto rod = [](uint8_t level, const char* gear = "rod1") {
        return NetworkKitData{7, CRC::CRC16(gear), {{CRC::CRC16("effectAttack1"), level}}};
    };
    auto tell = [&](std::vector<NetworkKitData> data) {
        NetworkMessageKitDataUpdate message;
        message.Kits = std::move(data);
        kits.OnKitDataUpdate(message);
    };
    const EffectConfig& attack = *Tables().EffectDB().GetConfig("effectAttack1");
    tell({rod(1), {8, 12345, {}}}); // the second kit's gear is unknown
    EXPECT_TRUE(kits.Get(7));
    EXPECT_FALSE(kits.Get(8));
    EXPECT_EQ(kits.MyAttribute(FishingAttribute::LineTensionMax), 0); // the rod isn't worn yet

    NetworkMessageKitLoadoutUpdate worn;
    worn.ClientID = 1;
    worn.Loadout[GoodsType::Rod] = 7;
    worn.Loadout[GoodsType::Hat] = 99;
    kits.OnKitLoadoutUpdate(worn);
    EXPECT_EQ(kits.MyAttribute(FishingAttribute::LineTensionMax), attack.ComputeValue(1));
    EXPECT_FALSE(kits.GetMyLoadout()->GetKit(GoodsType::Hat));
    tell({rod(1)});
    tell({rod(3)});
    EXPECT_EQ(kits.MyAttribute(FishingAttribute::LineTensionMax), attack.ComputeValue(3));
    EXPECT_EQ(kits.Get(7)->GetUpgradeCostAtLevel(3),
              KitPrices::GetUpgradeCostAtLevel(Tables().KeyValueDB(), Rarity::Common, 3));
    EXPECT_EQ(std::pair(received, updated), std::pair(1, 1));
    tell({{9, CRC::CRC16("hatDefault"), {}}});
    kits.GetMyLoadout()->ChangeKit(*kits.Get(9));
    EXPECT_EQ(kits.GetMyLoadout()->GetKit(GoodsType::Hat), kits.Get(9));

    // An update replaces all effects of a character, even if the new list is shorter.
    uint16_t penny = CRC::CRC16("fisherPenny"), stun = CRC::CRC16("effectCritStun");
    tell({{10, penny, {{CRC::CRC16("effectSell3"), 5}, {stun, 1}}}});
    tell({{10, penny, {{CRC::CRC16("effectSell5"), 1}}}});
    ASSERT_EQ(kits.Get(10)->Effects().size(), 1u);
    EXPECT_EQ(kits.Get(10)->Effects()[0].Config->ID, "effectSell5");
    EXPECT_EQ(updated, 2);
}

}
}
