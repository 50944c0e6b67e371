#include "economy/reward_queue/reward_queue.h"

#include "engine/log.h"

namespace tidewake {

Reward::Redeem Reward::OnRedeem(std::function<void()> give) {
    auto screen = std::make_shared<char>();
    _parts.push_back({std::move(give), screen});
    return [self = Weak<Reward>(*this), part = _parts.size() - 1, screen] {
        if (!self) return; // the reward no longer exists: it was already given, or its queue was destroyed
        if (auto give = std::exchange(self->_parts[part].Give, {})) give();
    };
}

void Reward::GiveUnseenParts() {
    for (size_t i = 0; i < _parts.size(); ++i)
        if (_parts[i].Give && _parts[i].Screen.expired()) {
            LogWarning("A reward was given without its screen");
            std::exchange(_parts[i].Give, {})();
        }
}

bool Reward::IsRedeemed() const {
    return std::none_of(_parts.begin(), _parts.end(), [](const Part& part) { return bool(part.Give); });
}

void RewardQueue::Poll(IRewardPresenter& presenter) {
    if (_current) {
        _current->GiveUnseenParts();
        if (_current->IsRedeemed()) _current.reset();
    } else if (!_pending.empty()) {
        // Remove the reward from the queue before calling _show, which may add another reward at the front.
        _current = std::move(_pending.front());
        _pending.pop_front();
        _current->_show(presenter, *_current);
    }
}

const Reward* RewardQueue::Find(RewardKind kind) const {
    for (auto& reward : _pending)
        if (reward->Kind == kind) return reward.get();
    return _current && _current->Kind == kind ? _current.get() : nullptr;
}

}
