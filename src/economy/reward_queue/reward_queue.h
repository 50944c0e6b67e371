// A queue of rewards, which are shown one at a time. The player gets each reward once: when its screen redeems it, or
// when the screen closes without doing so.
#pragma once

#include "economy/reward_queue/reward_presenter.h"
#include "engine/tracked.h"

#include <deque>

namespace tidewake {

enum class RewardKind : uint8_t { FishCollected, XP, LevelUp, CheckIn, Chest, Kit, Goods, UnopenedInstantChest };

class Reward : public Tracked {
public:
    using Redeem = IRewardPresenter::Redeem;
    using Show = std::function<void(IRewardPresenter&, Reward&)>;

    Reward(RewardKind kind, Show show, int xp = 0) : Kind(kind), XP(xp), _show(std::move(show)) {}
    const RewardKind Kind;
    const int XP; // 0 unless Kind is RewardKind::XP

    // Returns a callback for the screen to call when the player has seen the reward. Only the first call runs give.
    Redeem OnRedeem(std::function<void()> give);

private:
    friend class RewardQueue;
    struct Part {
        std::function<void()> Give; // empty once it has been called
        std::weak_ptr<void> Screen; // expires when the screen no longer holds the callback from OnRedeem
    };
    void GiveUnseenParts();
    bool IsRedeemed() const;

    Show _show;
    std::vector<Part> _parts;
};

class RewardQueue {
public:
    void Append(std::unique_ptr<Reward> reward) { _pending.push_back(std::move(reward)); }
    void Prepend(std::unique_ptr<Reward> reward) { _pending.push_front(std::move(reward)); }
    void Poll(IRewardPresenter& presenter); // call once per frame; shows at most one new reward
    // Returns the first waiting reward of this kind, else the reward on the screen if it is of this kind, else null.
    const Reward* Find(RewardKind kind) const;
    bool IsEmpty() const { return !_current && _pending.empty(); }

private:
    std::deque<std::unique_ptr<Reward>> _pending;
    std::unique_ptr<Reward> _current;
};

}
