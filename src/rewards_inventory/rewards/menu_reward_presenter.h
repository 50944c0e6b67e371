// Hands each kind of reward to the screen that shows it.
#pragma once

#include "economy/reward_queue/reward_presenter.h"

namespace tidewake {

class GameMenuContext;

class MenuRewardPresenter : public IRewardPresenter {
public:
    explicit MenuRewardPresenter(GameMenuContext& context) : _context(context) {}

    void HandleFishCollected(const FishCatch& caught, Redeem redeem) override;
    void HandleXP(int xp, Redeem redeem) override;
    void ShowLevelUpMenu(int playerLevel, const GoodsInventory& baseRewards, const GoodsInventory& vipRewards,
                         Redeem redeem) override;
    void ShowCheckInReward(const CheckIn& checkIn, Redeem redeemDaily, Redeem redeemStreak) override;
    void ShowChestReward(uint16_t chestHashedID, const GoodsInventory& reward, uint64_t rewardKitID,
                         Redeem redeem) override;
    void ShowKitReward(uint64_t rewardKitID, Redeem redeem) override;
    void ShowReward(const GoodsInventory& reward, const std::string& title, Redeem redeem) override;
    void OpenInstantChest(uint16_t chestHashedID, Redeem redeem) override;

private:
    GameMenuContext& _context;
};

}
