// Shows the rewards that the player receives, and lets them fly to the HUD. Each screen calls its redeem callback when
// the player has seen the reward. Some screens call it several times, once for each icon that reaches the HUD.
#pragma once

#include "economy/reward_queue/reward_presenter.h"
#include "gamedata/fish_database.h"
#include "model/goods_inventory.h"
#include "rewards_inventory/rewards/animated_icon_spawner.h"

namespace tidewake {

class GameMenuContext;
class Kit;
struct ChestConfig;

class RewardMenuController : public Component {
public:
    RewardMenuController& Setup(GameMenuContext& gameMenuContext);

    using Redeem = IRewardPresenter::Redeem;
    void ShowReward(const GoodsInventory& rewards, const std::string& rewardTitle, Redeem redeem);
    void ShowChestReward(uint16_t chestHashedID, const GoodsInventory& rewards, uint64_t kitID, Redeem redeem);
    void ShowKitReward(uint64_t kitID, Redeem redeem);
    void ShowCheckInReward(const IRewardPresenter::CheckIn& checkIn, Redeem redeemDaily, Redeem redeemStreak);

    // Let icons fly to the HUD. SpawnLoot and SpawnXP return the number of icons; if it is 0, no callback is called.
    // When an icon arrives, the caller's callbacks run first. Then an event such as LootCollectedEvent is raised.
    int SpawnLoot(LootID lootID, int amount, AnimatedIconSpawnInfo spawnInfo);
    int SpawnXP(Vec3 from, float startScale, std::function<void()> onArrival);
    // Lets the icons fly one after another.
    void SpawnFish(const FishConfig& fishConfig, AnimatedIconSpawnInfo spawnInfo, int amount);
    void AnimateGoods(SceneObject& animated, AnimatedIconSpawnInfo spawnInfo, GoodsType goodsType);
    void Animate(SceneObject& animated, const AnimatedIconSpawnInfo& spawnInfo);

private:
    void Reveal(const ChestConfig* chest, const GoodsInventory& rewards, const Kit* kit, Redeem redeem);
    Task SpawnFishCR(std::string path, AnimatedIconSpawnInfo spawnInfo, int amount);

    GameMenuContext* _gameMenuContext = nullptr;
    AnimatedIconSpawner* _objectSpawner = nullptr;
};

}
