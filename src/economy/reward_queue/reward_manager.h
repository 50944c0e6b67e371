// Queues rewards, to show them one at a time: catches, new levels, and rewards from the server.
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

    // True if the next queued experience will bring a new level. If no experience is queued, true while a level-up is
    // queued or shown. The player can't cast then.
    bool IsHandlingLevelUpRewards() const;
    bool IsIdle() const { return _queue.IsEmpty(); }

    void OnCheckInUpdate(const NetworkMessageCheckInUpdate& message);
    void OnChestOpenReply(const NetworkMessageChestOpenReply& message);
    void OnKitBought(uint64_t kitID);
    void OnGoodsGranted(const GoodsInventory& goods, std::string title);

protected:
    void OnUpdate() override;

private:
    void OnEntityMessage(const EntityMessage& message);
    void OnLevelUp(int level);
    void OnGoodsChanged(const GoodsItem& item, int delta);
    void Queue(RewardKind kind, const GoodsInventory& goods, Reward::Show show, int xp = 0);
    void ShowGoods(const GoodsInventory& goods); // adds the goods to the visible amounts; they are already granted
    GoodsInventory RewardOf(int level) const;

    GameContext* _gameContext = nullptr;
    RewardQueue _queue;
    int _waitingXP = 0;
};

}
