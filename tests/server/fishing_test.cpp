// A catch, message by message, as two players in one room see it.

#include "common/crc.h"
#include "protocol/bait_messages.h"
#include "protocol/fish_book_messages.h"
#include "tests/server/sea_test.h"

namespace tidewake::server {
namespace {

using FishingTest = SeaTest;

// Returns those message types from "heard" that are also in "types". If one follows itself, it is returned only once.
std::vector<Type> Only(const std::vector<Type>& heard, std::initializer_list<Type> types) {
    std::vector<Type> found;
    for (Type type : heard)
        if (std::ranges::find(types, type) != types.end() && (found.empty() || found.back() != type))
            found.push_back(type);
    return found;
}

TEST_F(FishingTest, AllPlayersSeeABiteButOnlyItsAnglerCanLandTheFish) {
    auto ann = Arrive("Ann"), bo = Arrive("Bo");
    EXPECT_EQ(Only(bo->Heard, {Type::GameInit, Type::KitDataUpdate, Type::KitLoadoutUpdate, Type::KitInventoryUpdate,
                               Type::GoodsInventoryUpdate, Type::EntitySpawn, Type::TutorialUpdate,
                               Type::MeteoStatusUpdate, Type::ActivityUpdate}),
              (std::vector{Type::GameInit, Type::KitDataUpdate, Type::KitLoadoutUpdate, Type::KitInventoryUpdate,
                           Type::GoodsInventoryUpdate, Type::EntitySpawn, Type::TutorialUpdate, Type::EntitySpawn,
                           Type::MeteoStatusUpdate}));
    EXPECT_EQ(ann->Shrimp, 20);

    do {
        bo->Heard.clear();
        ASSERT_TRUE(WaitForBite(*ann));
        EXPECT_TRUE(WaitFor([&] { return bo->Fish == ann->Fish; }));
    } while (ReleaseIfTooStrong(*ann));
    EXPECT_EQ(Only(bo->Heard, {Type::LineCast, Type::EntityUpdate, Type::FishHooked}),
              (std::vector{Type::LineCast, Type::EntityUpdate, Type::FishHooked}));
    EXPECT_FALSE(ann->Has(Type::LineCast)); // her own cast isn't sent back to her
    EXPECT_EQ(bo->FishOwner, ann->Id());

    // Nobody can land another player's fish.
    Collect(*bo, ann->Hook, ann->Fish);
    Collect(*bo, bo->Hook, ann->Fish);
    WaitFor([] { return false; }, 0.5);
    EXPECT_FALSE(bo->Has(Type::FishCollected));

    for (Angler* angler : {ann.get(), bo.get()}) angler->Heard.clear();
    uint32_t hook = ann->Hook;
    Collect(*ann, hook, ann->Fish);
    Collect(*ann, hook, ann->Fish); // a repeated message has no effect
    ASSERT_TRUE(WaitFor([&] { return ann->Has(Type::EntityDespawn) && ann->Hook != hook; }));
    EXPECT_EQ(Only(ann->Heard, {Type::FishCollected, Type::EntitySpawn, Type::EntityDespawn}),
              (std::vector{Type::FishCollected, Type::EntitySpawn, Type::EntityDespawn}));
    EXPECT_GE(ann->Catch.SaleValue, 10);
    EXPECT_GE(ann->Catch.XPIncrease, 1);
    // Any fish is enough for level 2, and all players in the room are notified of Ann's new level.
    EXPECT_TRUE(WaitFor([&] { return bo->Has(Type::ClientInfoUpdate); }));

    // The fish is in the fish book, and the coins survive a crash of the server.
    ann->Say(NetworkMessageFishBookRequest());
    EXPECT_TRUE(WaitFor([&] { return ann->BookEntries == 1; }));
    constexpr int SECOND_LEVEL = 100;
    float value = float(ann->Catch.SaleValue);
    int coins = int(std::nearbyint(float(ann->Catch.SellPlus) / 100 * value + value));
    EXPECT_EQ(ann->Catch.SellPlus > 0, coins > ann->Catch.SaleValue); // a bonus that adds no coins is sent as 0
    coins += SECOND_LEVEL;
    Server.End(SIGKILL);
    Server.Start();
    ann->Coins = 0;
    ann->Player->Enter();
    EXPECT_TRUE(WaitFor([&] { return ann->Coins == coins; }))
        << "Ann has " << ann->Coins << " coins instead of " << coins;
}

TEST_F(FishingTest, ABrokenLineSetsTheFishFreeAndGivesANewHook) {
    auto ann = Arrive("Ann");
    ASSERT_TRUE(WaitForBite(*ann));
    ann->Heard.clear();
    uint32_t hook = ann->Hook;
    NetworkMessageLineBroken broken;
    broken.HookEntityID = hook;
    ann->Say(broken);
    ASSERT_TRUE(WaitFor([&] { return ann->Hook != hook; }));
    EXPECT_EQ(ann->FishOwner, 0u);
    EXPECT_EQ(Only(ann->Heard, {Type::EntityUpdate, Type::FishStatusUpdate, Type::DecoratorSpawn, Type::EntitySpawn}),
              (std::vector{Type::EntityUpdate, Type::FishStatusUpdate, Type::DecoratorSpawn, Type::EntitySpawn}));
    EXPECT_TRUE(WaitForBite(*ann)); // fishing goes on with the new hook
}

TEST_F(FishingTest, PlayersWhoJoinSeeWhoIsReelingIn) {
    auto ann = Arrive("Ann");
    auto isReeling = [&](FisherAnimationState pose, const std::string& newcomer) {
        NetworkMessageSyncFisherAnimation change;
        change.EntityID = ann->Boat;
        change.State = pose;
        ann->Say(change);
        WaitFor([] { return false; }, 0.3);
        return Arrive(newcomer)->Has(Type::SyncFisherAnimation);
    };
    EXPECT_TRUE(isReeling(FisherAnimationState::struggle, "Bo"));
    // Players who join get this message only for players who are reeling in.
    EXPECT_FALSE(isReeling(FisherAnimationState::happy, "Cy"));
}

TEST_F(FishingTest, CastingUsesUpBaitsAndOnlyOwnedGearCanBeWorn) {
    auto ann = Arrive("Ann"), bo = Arrive("Bo");
    uint32_t hook = ann->Hook;
    NetworkMessageBaitEquip shrimp;
    shrimp.HashedBaitID = CRC::CRC16("baitShrimp");
    ann->Say(shrimp);
    ASSERT_TRUE(WaitFor([&] { return ann->Hook != hook; }));
    NetworkMessageBaitMultiplierRequest five;
    five.Multiplier = 5;
    ann->Say(five);
    NetworkMessageLineCast cast;
    cast.SenderEntityID = ann->Boat;
    ann->Say(cast);
    EXPECT_TRUE(WaitFor([&] { return ann->Shrimp == 15; })) << "Ann has " << ann->Shrimp << " shrimp instead of 15";

    NetworkMessageKitLoadoutUpdate wear;
    wear.ClientID = bo->Id();
    wear.Loadout = bo->Loadout;
    wear.Loadout[GoodsType::Rod] = ann->Loadout[GoodsType::Rod];
    bo->Heard.clear();
    NetworkKitLoadoutData own = std::exchange(bo->Loadout, {});
    bo->Say(wear);
    EXPECT_TRUE(WaitFor([&] { return bo->Loadout == own; })); // the server refuses by sending the current gear
}
}
}
