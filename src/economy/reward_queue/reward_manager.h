// Queues rewards, to show them one at a time: catches, level-ups, and rewards from the server.
#pragma once

#include "economy/reward_queue/reward_queue.h"
#include "engine/component.h"

namespace tidewake {

class EntityMessage;
class GameContext;
struct NetworkMessageChestOpenReply;
struct NetworkMessageCheckInUpdate;

class RewardManager : public Component {
public:
    RewardManager& Setup(GameContext& gameContext);

    // The player can't cast while this is true. If the queue has XP rewards, returns whether the next of them completes
    // a level. Otherwise returns whether the queue has a level-up.
    bool IsHandlingLevelUpRewards() const;
    bool IsIdle() const { return _queue.IsEmpty(); }

    void OnCheckInUpdate(const NetworkMessageCheckInUpdate& message);
    void OnChestOpenReply(const NetworkMessageChestOpenReply& message);
    void OnBecomeVIP(const GoodsInventory& goods);
    void OnKitBought(uint64_t kitID);
    void OnGoodsGranted(const GoodsInventory& goods, std::string title);

protected:
    void OnUpdate() override;

private:
    void OnEntityMessage(const EntityMessage& message);
    void OnLevelUp(int level);
    void OnGoodsChanged(const GoodsItem& item, int delta);
    void Queue(RewardKind kind, const GoodsInventory& goods, Reward::Show show, int xp = 0);
    void ShowGoods(const GoodsInventory& goods); // adds goods that the player already owns to the amounts on the screen
    GoodsInventory RewardOf(int level) const;

    GameContext* _gameContext = nullptr;
    RewardQueue _queue;
    int _waitingXP = 0;
};

}
