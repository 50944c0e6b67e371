#include "rewards_inventory/rewards/menu_reward_presenter.h"

#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "hud/menu/game_menu_context.h"
#include "rewards_inventory/catch/fish_caught_menu_controller.h"
#include "rewards_inventory/level_up/level_up_menu_view.h"
#include "rewards_inventory/rewards/reward_menu_controller.h"

namespace tidewake {

void MenuRewardPresenter::HandleFishCollected(const FishCatch& caught, Redeem redeem) {
    _context.FishCaughtMenu().HandleFishCollected(caught, std::move(redeem));
}
void MenuRewardPresenter::HandleXP(int xp, Redeem redeem) { _context.FishCaughtMenu().HandleXP(xp, std::move(redeem)); }
void MenuRewardPresenter::ShowLevelUpMenu(int playerLevel, const GoodsInventory& baseRewards,
                                          const GoodsInventory& vipRewards, Redeem redeem) {
    auto isVIP = [&game = _context.Game()] { return game.IsVIP(); };
    LevelUpMenuView::Show(_context, playerLevel, baseRewards, vipRewards, isVIP, std::move(redeem));
}
void MenuRewardPresenter::ShowCheckInReward(const CheckIn& checkIn, Redeem redeemDaily, Redeem redeemStreak) {
    _context.Reward().ShowCheckInReward(checkIn, std::move(redeemDaily), std::move(redeemStreak));
}
void MenuRewardPresenter::ShowChestReward(uint16_t chestHashedID, const GoodsInventory& reward, uint64_t rewardKitID,
                                          Redeem redeem) {
    _context.Reward().ShowChestReward(chestHashedID, reward, rewardKitID, std::move(redeem));
}
void MenuRewardPresenter::ShowKitReward(uint64_t rewardKitID, Redeem redeem) {
    _context.Reward().ShowKitReward(rewardKitID, std::move(redeem));
}
void MenuRewardPresenter::ShowReward(const GoodsInventory& reward, const std::string& title, Redeem redeem) {
    _context.Reward().ShowReward(reward, title, std::move(redeem));
}

// When the server replies, the chest's contents are queued as another reward.
void MenuRewardPresenter::OpenInstantChest(uint16_t chestHashedID, Redeem redeem) {
    _context.Game().ClientContext().SendChestOpenRequest(chestHashedID);
    redeem();
}

}
