// Each reward is given once, whatever its screen does.

#include "economy/reward_queue/reward_queue.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

// Records what it is asked to show, and keeps the callbacks that redeem the rewards.
struct NotingPresenter : IRewardPresenter {
    std::string Shown;
    std::vector<Redeem> Kept;

    void Note(const char* what, Redeem redeem) {
        Shown += what;
        Kept.push_back(std::move(redeem));
    }
    void HandleFishCollected(const FishCatch&, Redeem redeem) override { Note("fish ", redeem); }
    void HandleXP(int, Redeem redeem) override { Note("xp ", redeem); }
    void ShowLevelUpMenu(int, const GoodsInventory&, const GoodsInventory&, Redeem redeem) override {
        Note("level ", redeem);
    }
    void ShowCheckInReward(const CheckIn&, Redeem daily, Redeem streak) override {
        Note("check-in ", daily);
        Kept.push_back(streak);
    }
    void ShowChestReward(uint16_t, const GoodsInventory&, uint64_t, Redeem redeem) override { Note("chest ", redeem); }
    void ShowKitReward(uint64_t, Redeem redeem) override { Note("kit ", redeem); }
    void ShowReward(const GoodsInventory&, const std::string&, Redeem redeem) override { Note("goods ", redeem); }
    void OpenInstantChest(uint16_t, Redeem redeem) override { Note("instant ", redeem); }
};

struct RewardQueueTest : testing::Test {
    RewardQueue Queue;
    NotingPresenter Screen;
    int Given = 0;

    std::unique_ptr<Reward> Make(RewardKind kind) {
        return std::make_unique<Reward>(kind, [this, kind](IRewardPresenter& presenter, Reward& reward) {
            auto redeem = [&] { return reward.OnRedeem([this] { ++Given; }); };
            if (kind == RewardKind::LevelUp) return presenter.ShowLevelUpMenu(2, {}, {}, redeem());
            if (kind != RewardKind::CheckIn) return presenter.ShowReward({}, "", redeem());
            auto daily = redeem(), streak = redeem();
            presenter.ShowCheckInReward({}, daily, streak);
        });
    }
    void Poll(int times = 3) {
        for (int i = 0; i < times; ++i) Queue.Poll(Screen);
    }
};

TEST_F(RewardQueueTest, ShowsOneRewardAtATimeAndGivesEachOnce) {
    Queue.Append(Make(RewardKind::Goods));
    Queue.Append(Make(RewardKind::CheckIn));
    Poll();
    Queue.Prepend(Make(RewardKind::LevelUp)); // ahead of the waiting rewards, but not of the one being shown
    Poll();
    EXPECT_EQ(Screen.Shown, "goods ");
    Screen.Kept[0]();
    Screen.Kept[0]();
    EXPECT_EQ(Given, 1);
    Poll();
    Screen.Kept[1]();
    Poll();
    EXPECT_EQ(Screen.Shown, "goods level check-in ");
    Screen.Kept[2]();
    Poll();
    EXPECT_FALSE(Queue.IsEmpty()); // the check-in has a second reward, which has not been claimed yet
    Screen.Kept[3]();
    Poll();
    EXPECT_TRUE(Queue.IsEmpty());
    EXPECT_EQ(Given, 4);
}

TEST_F(RewardQueueTest, ARewardIsGivenEvenIfItsScreenClosesEarly) {
    Queue.Append(Make(RewardKind::Goods));
    Queue.Append(Make(RewardKind::Goods));
    Poll();
    Screen.Kept.clear();
    Poll();
    EXPECT_EQ(Given, 1);
    EXPECT_EQ(Screen.Shown, "goods goods ");
}

}
}
