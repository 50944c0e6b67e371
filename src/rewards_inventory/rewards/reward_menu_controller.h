// Shows what the player is granted, and lets it fly into the HUD. Whoever asks for a screen hands over a redeem
// callback, which every screen calls on every way out; more than one call does no harm.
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

    // Flights. Each answers how many icons left; with none no callback will come. On arrival the menus hear of it,
    // after the callbacks of the one who asked.
    int SpawnLoot(LootID lootID, int amount, AnimatedIconSpawnInfo spawnInfo);
    int SpawnXP(Vec3 from, float startScale, std::function<void()> onArrival);
    void SpawnFish(const FishConfig& fishConfig, AnimatedIconSpawnInfo spawnInfo, int amount); // one after another
    void AnimateGoods(SceneObject& animated, AnimatedIconSpawnInfo spawnInfo, GoodsType goodsType);
    void Animate(SceneObject& animated, const AnimatedIconSpawnInfo& spawnInfo);

private:
    void Reveal(const ChestConfig* chest, const GoodsInventory& rewards, const Kit* kit, Redeem redeem);
    Task SpawnFishCR(std::string path, AnimatedIconSpawnInfo spawnInfo, int amount);

    GameMenuContext* _gameMenuContext = nullptr;
    AnimatedIconSpawner* _objectSpawner = nullptr;
};

}
