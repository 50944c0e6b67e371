// Rewards wait here for the screen, one at a time, and are given when their screen redeems them. Whatever happens to
// the screen, each reward is given exactly once: a reward that stays ungiven would stop the game.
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
    const int XP; // of an experience reward

    // For a screen to call when the player has seen it. A second call does nothing.
    Redeem OnRedeem(std::function<void()> give);

private:
    friend class RewardQueue;
    struct Part {
        std::function<void()> Give; // none once it is given
        std::weak_ptr<void> Screen; // somebody can still redeem it
    };
    void GiveAbandoned();
    bool IsRedeemed() const;

    Show _show;
    std::vector<Part> _parts;
};

class RewardQueue {
public:
    void Append(std::unique_ptr<Reward> reward) { _pending.push_back(std::move(reward)); }
    void Prepend(std::unique_ptr<Reward> reward) { _pending.push_front(std::move(reward)); }
    void Poll(IRewardPresenter& presenter);    // once a frame: at most one reward is shown in it
    const Reward* Find(RewardKind kind) const; // the first that waits, else the one on the screen
    bool IsEmpty() const { return !_current && _pending.empty(); }

private:
    std::deque<std::unique_ptr<Reward>> _pending;
    std::unique_ptr<Reward> _current;
};

}
