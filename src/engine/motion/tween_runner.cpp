#include "engine/motion/tween_runner.h"

namespace tidewake {

namespace {

// TweenState objects are reused but never freed, so that a Tween can be used at any time, even after its scene is gone.
std::vector<TweenState*>& FreeStates() {
    static auto* states = new std::vector<TweenState*>;
    return *states;
}

void Free(TweenState& tween) {
    for (TweenState* member : tween.Members) Free(*member);
    uint32_t generation = tween.Generation + 1;
    auto members = std::move(tween.Members); // reuses the vector's memory
    members.clear();
    tween = {};
    tween.Members = std::move(members);
    tween.Generation = generation;
    FreeStates().push_back(&tween);
}

TweenValue Between(const TweenState& tween, double progress) {
    if (progress == 0) return tween.From;
    if (progress == 1) return tween.To;
    TweenValue value;
    for (size_t i = 0; i < value.size(); ++i) value[i] = tween.From[i] + (tween.To[i] - tween.From[i]) * progress;
    return value;
}

}

TweenRunner::~TweenRunner() {
    for (TweenState* tween : _tweens) Kill(*tween);
    Sweep();
}

TweenState& TweenRunner::New(const Tracked* target) {
    auto& free = FreeStates();
    if (free.empty()) free.push_back(new TweenState);
    TweenState& tween = *free.back();
    free.pop_back();
    tween.Target = target;
    tween.Runner = this;
    _tweens.push_back(&tween);
    return tween;
}

// Tweens that run in real time advance by at most LONGEST per frame. Otherwise a slow frame, such as the first one of a
// menu, would skip most of their movement.
void TweenRunner::Step(float gameStep) {
    constexpr float LONGEST = 0.05f; // seconds
    float realStep = std::min(_time.SeenStep, LONGEST);
    ++_walks;
    for (size_t i = 0, size = _tweens.size(); i < size; ++i)
        if (TweenState& tween = *_tweens[i]; !tween.Sequence) Advance(tween, tween.RealTime ? realStep : gameStep);
    --_walks;
    Sweep();
}

void TweenRunner::ShowNew() {
    ++_walks;
    for (size_t i = 0; i < _tweens.size(); ++i)
        if (TweenState& tween = *_tweens[i]; !tween.Shown && !tween.Sequence) Advance(tween, 0);
    --_walks;
}

void TweenRunner::Advance(TweenState& tween, double seconds) {
    if (tween.Killed) return;
    if (!tween.Target.Live()) return Kill(tween);
    tween.Shown = true;
    MoveTo(tween, tween.Time + seconds, true);
    if (tween.Ended) Kill(tween);
}

// Every callback may kill or complete the tween, or destroy its target. Therefore isOver is checked after each one.
void TweenRunner::MoveTo(TweenState& tween, double time, bool calls) {
    tween.Time = time;
    auto isOver = [&] { return tween.Killed || tween.Time != time || !tween.Target.Live(); };
    if (isOver()) return;
    double t = time - tween.Delay;
    if (t < 0) return;
    if (!tween.Begun) {
        tween.Begun = true;
        if (calls && tween.OnStart) tween.OnStart();
        if (isOver()) return;
        if (!std::exchange(tween.Sampled, true) && tween.Get) {
            tween.From = tween.Get();
            if (tween.Relative)
                for (size_t i = 0; i < tween.To.size(); ++i) tween.To[i] += tween.From[i];
        }
    }

    bool ended = time >= tween.End() || tween.Length == 0;
    int loop = ended ? std::max(tween.Loops, 1) - 1 : int(t / tween.Length);
    double share = ended ? 1 : t / tween.Length - loop;
    if (tween.Set) {
        bool back = tween.How == Repeat::Yoyo && loop % 2;
        double progress = Eased(tween.Shape, float(back ? 1 - share : share));
        tween.Set(Between(tween, tween.How == Repeat::Incremental ? progress + loop : progress));
    } else {
        if (loop > tween.LoopsDone) {
            MoveMembers(tween, tween.Length, calls);
            for (size_t i = tween.Members.size(); i-- > 0;) Rewind(*tween.Members[i]);
        }
        MoveMembers(tween, share * tween.Length, calls);
    }
    tween.LoopsDone = loop;
    if (!ended || isOver()) return;
    tween.Ended = true;
    if (calls && tween.Then) tween.Then();
}

void TweenRunner::MoveMembers(TweenState& tween, double time, bool calls) {
    for (size_t i = 0; i < tween.Members.size() && !tween.Killed; ++i)
        if (TweenState& member = *tween.Members[i]; member.At <= time && !member.Ended)
            MoveTo(member, time - member.At, calls);
}

// Resets a member of a sequence for the next loop, and sets its value back to the start. The start value is read only
// once, in the first loop.
void TweenRunner::Rewind(TweenState& tween) {
    for (size_t i = tween.Members.size(); i-- > 0;) Rewind(*tween.Members[i]);
    if (tween.Begun && tween.Set && !tween.Killed && tween.Target.Live()) tween.Set(tween.From);
    tween.Time = tween.LoopsDone = 0;
    tween.Begun = tween.Ended = tween.Shown = false;
}

// Completes a tween. An endless tween jumps to the end of its current loop.
void TweenRunner::Complete(TweenState& tween) {
    if (tween.Ended || !tween.Target.Live()) return;
    ++_walks;
    int loops = tween.Loops;
    if (loops == FOREVER) tween.Loops = tween.LoopsDone + 1;
    MoveTo(tween, tween.End(), false);
    tween.Loops = loops;
    if (tween.Ended && !tween.Killed && tween.Then) tween.Then();
    if (tween.Ended) Kill(tween);
    --_walks;
}

void TweenRunner::Kill(TweenState& tween) {
    if (std::exchange(tween.Killed, true)) return;
    ++tween.Generation;
    for (TweenState* member : tween.Members) Kill(*member);
}

void TweenRunner::KillAll(const Tracked* target) {
    for (TweenState* tween : _tweens)
        if (tween->Target == target) Kill(*tween);
}

// Frees the tweens that were killed. Members of a sequence are freed together with it.
void TweenRunner::Sweep() {
    if (_walks) return;
    std::erase_if(_tweens, [](const TweenState* tween) { return tween->Sequence; });
    std::erase_if(_tweens, [](TweenState* tween) {
        bool killed = tween->Killed;
        if (killed) Free(*tween);
        return killed;
    });
}

}
