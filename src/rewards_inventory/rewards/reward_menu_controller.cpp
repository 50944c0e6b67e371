#include "rewards_inventory/rewards/reward_menu_controller.h"

#include "accounts_services/account/widget_player_info.h"
#include "app/session/game_context.h"
#include "engine/log.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_databases.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "rewards_inventory/rewards/check_in_reward_menu_view.h"
#include "rewards_inventory/rewards/reward_menu_view.h"
#include "rewards_inventory/rewards/reward_reveal_view.h"

namespace tidewake {

RewardMenuController& RewardMenuController::Setup(GameMenuContext& gameMenuContext) {
    _gameMenuContext = &gameMenuContext;
    _objectSpawner = &Object().Add<AnimatedIconSpawner>();
    return *this;
}

void RewardMenuController::ShowReward(const GoodsInventory& rewards, const std::string& rewardTitle, Redeem redeem) {
    if (rewards.IsEmpty()) {
        LogWarning("Not showing empty rewards (title was '" + rewardTitle + "')");
        return redeem();
    }
    OrvelCanvas& canvas = _gameMenuContext->Canvas();
    canvas.Push(RewardMenuView::Create(*_gameMenuContext, rewardTitle, rewards, std::move(redeem)));
}

void RewardMenuController::ShowChestReward(uint16_t chestHashedID, const GoodsInventory& rewards, uint64_t kitID,
                                           Redeem redeem) {
    const ChestConfig* chest = _gameMenuContext->Game().Databases().ChestDB().GetConfigByHashedId(chestHashedID);
    const Kit* kit = kitID ? _gameMenuContext->Game().KitManager().Get(kitID) : nullptr;
    if (chest && (kit || !rewards.IsEmpty())) return Reveal(chest, rewards, kit, std::move(redeem));
    std::string id = std::to_string(chestHashedID);
    LogError(chest ? id + " is empty." : "ShowChestReward() failed. Can't find chest config : " + id);
    redeem();
}

void RewardMenuController::ShowKitReward(uint64_t kitID, Redeem redeem) {
    const KitManager& kits = _gameMenuContext->Game().KitManager();
    const Kit* kit = kits.Get(kitID);
    if (kit && kits.IsMine(*kit)) return Reveal(nullptr, {}, kit, std::move(redeem));
    LogError("ShowKitReward() failed to reveal kitID " + std::to_string(kitID));
    redeem();
}

void RewardMenuController::Reveal(const ChestConfig* chest, const GoodsInventory& rewards, const Kit* kit,
                                  Redeem redeem) {
    auto& view = RewardRevealView::Create(*_gameMenuContext, chest, rewards, kit);
    view.SetOnDone([this, &view, redeem = std::move(redeem)] {
        redeem();
        _gameMenuContext->Canvas().Close(view);
    });
    _gameMenuContext->Canvas().Push(view);
}

// Shows the screen as soon as the player is neither fishing nor in a menu.
void RewardMenuController::ShowCheckInReward(const IRewardPresenter::CheckIn& checkIn, Redeem redeemDaily,
                                             Redeem redeemStreak) {
    _gameMenuContext->DoWhenReady([this, checkIn, redeemDaily, redeemStreak] {
        _gameMenuContext->Canvas().Push(
            CheckInRewardMenuView::Create(*_gameMenuContext, checkIn, redeemDaily, redeemStreak));
    });
}

int RewardMenuController::SpawnLoot(LootID lootID, int amount, AnimatedIconSpawnInfo spawnInfo) {
    const LootConfig* loot = _gameMenuContext->Game().Databases().LootDB().GetConfig(lootID);
    if (!loot) return 0;
    spawnInfo.OnEndPosReached.push_back(
        [this, lootID, end = spawnInfo.EndPos] { _gameMenuContext->Events.LootCollectedEvent.Raise(lootID, end); });
    return _objectSpawner->Trigger(loot->GetPrefabPath(), amount, spawnInfo);
}

int RewardMenuController::SpawnXP(Vec3 from, float startScale, std::function<void()> onArrival) {
    return _objectSpawner->Trigger(
        "Icons/iconXPPrefab", 1,
        {.StartPos = from,
         .EndPos = _gameMenuContext->HudView().PlayerInfo->XPIcon().Object().WorldPosition(),
         .OnEndPosReached = {std::move(onArrival), [this] { _gameMenuContext->Events.XPCollectedEvent.Raise(); }},
         .StartScale = startScale,
         .EndScale = 2,
         .VelocityMin = -4,
         .VelocityMax = 4,
         .PullForce = 90});
}

void RewardMenuController::SpawnFish(const FishConfig& fishConfig, AnimatedIconSpawnInfo spawnInfo, int amount) {
    spawnInfo.OnEndPosReached.push_back([this] { _gameMenuContext->Events.FishCollectedEvent.Raise(); });
    Start(SpawnFishCR(fishConfig.GetMenuPrefabPath(), std::move(spawnInfo), amount));
}

Task RewardMenuController::SpawnFishCR(std::string path, AnimatedIconSpawnInfo spawnInfo, int amount) {
    int count = int(std::ceil(std::sqrt(float(std::max(0, amount)))));
    for (int i = 0; i < count; ++i) {
        _objectSpawner->Trigger(path, 1, spawnInfo);
        co_await Seconds(0.1f);
    }
}

void RewardMenuController::AnimateGoods(SceneObject& animated, AnimatedIconSpawnInfo spawnInfo, GoodsType goodsType) {
    if (goodsType == GoodsType::Bait)
        spawnInfo.OnEndPosReached.push_back([this] { _gameMenuContext->Events.BaitCollectedEvent.Raise(); });
    Animate(animated, spawnInfo);
}

void RewardMenuController::Animate(SceneObject& animated, const AnimatedIconSpawnInfo& spawnInfo) {
    _objectSpawner->Animate(animated, spawnInfo);
}

}
