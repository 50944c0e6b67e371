// Shows the rewards from the queue. Each screen calls redeem when the player has seen the reward.
#pragma once

#include "model/caught_fish.h"
#include "model/goods_inventory.h"

namespace tidewake {

class IRewardPresenter {
public:
    using Redeem = std::function<void()>;
    struct CheckIn {
        int DailyCount = 0, StreakCount = 0;
        GoodsInventory DailyReward, StreakReward;
    };

    virtual ~IRewardPresenter() = default;
    virtual void HandleFishCollected(const FishCatch& caught, Redeem redeem) = 0;
    virtual void HandleXP(int xp, Redeem redeem) = 0;
    virtual void ShowLevelUpMenu(int playerLevel, const GoodsInventory& baseRewards, const GoodsInventory& vipRewards,
                                 Redeem redeem) = 0;
    virtual void ShowCheckInReward(const CheckIn& checkIn, Redeem redeemDaily, Redeem redeemStreak) = 0;
    virtual void ShowChestReward(uint16_t chestHashedID, const GoodsInventory& reward, uint64_t rewardKitID,
                                 Redeem redeem) = 0;
    virtual void ShowKitReward(uint64_t rewardKitID, Redeem redeem) = 0;
    virtual void ShowReward(const GoodsInventory& reward, const std::string& title, Redeem redeem) = 0;
    virtual void OpenInstantChest(uint16_t chestHashedID, Redeem redeem) = 0;
};

}
