#include "economy/reward_queue/reward_manager.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/levels/player_level_manager.h"
#include "fishing/boat/boat_entity.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "protocol/chest_messages.h"
#include "protocol/goods_messages.h"

namespace tidewake {

RewardManager& RewardManager::Setup(GameContext& gameContext) {
    _gameContext = &gameContext;
    gameContext.EntityManager().Events().EntityMessageEvent.Join(*this, &RewardManager::OnEntityMessage);
    gameContext.Player().LevelManager().Events().LevelUpEvent.Join(*this, &RewardManager::OnLevelUp);
    gameContext.Player().GoodsManager().Events().GoodsInventoryChangedEvent.Join(*this, &RewardManager::OnGoodsChanged);
    return *this;
}

void RewardManager::OnUpdate() {
    GameMenuContext& menus = _gameContext->GameMenuContext();
    menus.ShowUnasked([this, &menus] { _queue.Poll(menus.RewardPresenter()); });
}

void RewardManager::Queue(RewardKind kind, const GoodsInventory& goods, Reward::Show show, int xp) {
    _gameContext->Player().GoodsManager().Grant(goods);
    _queue.Append(std::make_unique<Reward>(kind, std::move(show), xp));
}

void RewardManager::ShowGoods(const GoodsInventory& goods) { _gameContext->Player().GoodsManager().Show(goods); }

void RewardManager::OnEntityMessage(const EntityMessage& message) {
    auto* collected = message.As<EMFishCollected>();
    if (!collected || !collected->Boat->IsMaster()) return;
    FishCatch caught = collected->Catch;
    GoodsItem coins = LootItem{LootID::Coin, caught.GetTotalCoins()};
    Queue(RewardKind::FishCollected, coins, [this, caught, coins](IRewardPresenter& presenter, Reward& reward) {
        presenter.HandleFishCollected(caught, reward.OnRedeem([this, coins] { ShowGoods(coins); }));
    });
    if (caught.XP <= 0) return;
    PlayerLevelManager& levels = _gameContext->Player().LevelManager();
    int before = levels.GetLevelAt(levels.GetXP() + _waitingXP);
    int level = levels.GetLevelAt(levels.GetXP() + (_waitingXP += caught.XP));
    Queue(
        RewardKind::XP, level > before ? RewardOf(level) : GoodsInventory(),
        [this, &levels, xp = caught.XP](IRewardPresenter& presenter, Reward& reward) {
            presenter.HandleXP(xp, reward.OnRedeem([this, &levels, xp] {
                _waitingXP -= xp;
                levels.AddXP(xp);
            }));
        },
        caught.XP);
}

GoodsInventory RewardManager::RewardOf(int level) const {
    const PlayerLevelManager& levels = _gameContext->Player().LevelManager();
    GoodsInventory reward = levels.GetBaseLevelUpReward(level).value_or(GoodsInventory());
    if (_gameContext->IsVIP()) reward.AddInventory(levels.GetVIPLevelUpReward(level).value_or(GoodsInventory()));
    return reward;
}

void RewardManager::OnLevelUp(int level) {
    const PlayerLevelManager& levels = _gameContext->Player().LevelManager();
    GoodsInventory base = levels.GetBaseLevelUpReward(level).value_or(GoodsInventory());
    GoodsInventory vip = levels.GetVIPLevelUpReward(level).value_or(GoodsInventory());
    _queue.Prepend(std::make_unique<Reward>(
        RewardKind::LevelUp, [this, level, base, vip](IRewardPresenter& presenter, Reward& reward) {
            presenter.ShowLevelUpMenu(level, base, vip, reward.OnRedeem([this, level] { ShowGoods(RewardOf(level)); }));
        }));
}

// Queues chests that have no lock, so that they open automatically, one after another.
void RewardManager::OnGoodsChanged(const GoodsItem& item, int) {
    if (item.GoodsType != GoodsType::Chest || item.Amount < 1) return;
    const ChestConfig* chest = _gameContext->Databases().ChestDB().GetConfigByHashedId(item.ID);
    if (!chest || chest->NeedsUnlock()) return;
    Queue(RewardKind::UnopenedInstantChest, {}, [this, id = item.ID](IRewardPresenter& presenter, Reward& reward) {
        presenter.OpenInstantChest(id, reward.OnRedeem([this, id] {
            _gameContext->Player().GoodsManager().DoTransaction(GoodsItem(GoodsType::Chest, id, 1), {});
        }));
    });
}

void RewardManager::OnCheckInUpdate(const NetworkMessageCheckInUpdate& message) {
    IRewardPresenter::CheckIn checkIn{message.DailyCount, message.StreakCount, message.DailyReward,
                                      message.StreakReward};
    if (checkIn.DailyReward.IsEmpty() && checkIn.StreakReward.IsEmpty()) return;
    GoodsInventory both = checkIn.DailyReward;
    both.AddInventory(checkIn.StreakReward);
    Queue(RewardKind::CheckIn, both, [this, checkIn](IRewardPresenter& presenter, Reward& reward) {
        // An empty reward gets an empty callback, so that the queue doesn't wait for it.
        auto giving = [&](const GoodsInventory& goods) {
            return goods.IsEmpty() ? Reward::Redeem([] {}) : reward.OnRedeem([this, goods] { ShowGoods(goods); });
        };
        auto daily = giving(checkIn.DailyReward), streak = giving(checkIn.StreakReward);
        presenter.ShowCheckInReward(checkIn, daily, streak);
    });
}

void RewardManager::OnChestOpenReply(const NetworkMessageChestOpenReply& message) {
    Queue(RewardKind::Chest, message.Reward, [this, message](IRewardPresenter& presenter, Reward& reward) {
        presenter.ShowChestReward(message.ChestHashedID, message.Reward, message.RewardKitID,
                                  reward.OnRedeem([this, goods = message.Reward] { ShowGoods(goods); }));
    });
}

// The catch that brings the pass arrives first. Its new level is still waiting to be shown, and now also has the pass's
// rewards.
void RewardManager::OnBecomeVIP(const GoodsInventory& goods) {
    PlayerLevelManager& levels = _gameContext->Player().LevelManager();
    int level = levels.GetLevelAt(levels.GetXP() + _waitingXP);
    if (level > levels.GetLevel() && !_gameContext->IsVIP())
        _gameContext->Player().GoodsManager().Grant(levels.GetVIPLevelUpReward(level).value_or(GoodsInventory()));
    OnGoodsGranted(goods, "txt_rewardMenuVIPTitle");
}

// Only shows the kit. The server adds it to the player's gear with another message.
void RewardManager::OnKitBought(uint64_t kitID) {
    Queue(RewardKind::Kit, {}, [kitID](IRewardPresenter& presenter, Reward& reward) {
        presenter.ShowKitReward(kitID, reward.OnRedeem([] {}));
    });
}

void RewardManager::OnGoodsGranted(const GoodsInventory& goods, std::string title) {
    Queue(RewardKind::Goods, goods, [this, goods, title](IRewardPresenter& presenter, Reward& reward) {
        presenter.ShowReward(goods, title, reward.OnRedeem([this, goods] { ShowGoods(goods); }));
    });
}

bool RewardManager::IsHandlingLevelUpRewards() const {
    if (const Reward* xp = _queue.Find(RewardKind::XP)) {
        int missing = _gameContext->Player().LevelManager().GetMissingXPToNextLevel();
        return missing > 0 && xp->XP >= missing;
    }
    return _queue.Find(RewardKind::LevelUp);
}

}
