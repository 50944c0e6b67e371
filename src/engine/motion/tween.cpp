#include "engine/motion/tween.h"

#include "engine/motion/tween_runner.h"
#include "engine/scene.h"

namespace tidewake {

namespace {

void Add(std::function<void()>& to, std::function<void()> action) {
    if (!to)
        to = std::move(action);
    else
        to = [first = std::move(to), second = std::move(action)] { first(), second(); };
}

}

Tween::Tween(TweenState& state) : _state(&state), _generation(state.Generation) {}

TweenState* Tween::State() const { return _state && _state->Generation == _generation ? _state : nullptr; }

Tween Tween::Delay(float seconds) const {
    if (auto* state = State()) state->Delay = seconds;
    return *this;
}

Tween Tween::Ease(enum Ease ease) const {
    if (auto* state = State()) state->Shape = ease;
    return *this;
}

Tween Tween::Loop(int times, Repeat how) const {
    if (auto* state = State()) state->Loops = times, state->How = how;
    return *this;
}

Tween Tween::Relative() const {
    if (auto* state = State()) state->Relative = true;
    return *this;
}

Tween Tween::RealTime() const {
    if (auto* state = State()) state->RealTime = true;
    return *this;
}

Tween Tween::OnStart(std::function<void()> action) const {
    if (auto* state = State()) Add(state->OnStart, std::move(action));
    return *this;
}

Tween Tween::Then(std::function<void()> action) const {
    if (auto* state = State()) Add(state->Then, std::move(action));
    return *this;
}

bool Tween::IsRunning() const {
    auto* state = State();
    return state && !state->Ended && state->Target.Live();
}

void Tween::Kill() const {
    if (auto* state = State()) TweenRunner::Kill(*state);
}

void Tween::Complete() const {
    if (auto* state = State()) state->Runner->Complete(*state);
}

// Keeps the members sorted by the time at which they start.
void TweenSequence::Add(double at, const Tween& tween) const {
    TweenState *sequence = State(), *member = tween.State();
    if (!sequence || !member || member->Sequence) return;
    member->Sequence = sequence;
    member->At = at;
    auto& members = sequence->Members;
    auto isBefore = [](double place, const TweenState* other) { return place < other->At; };
    members.insert(std::upper_bound(members.begin(), members.end(), at, isBefore), member);
    if (double end = at + member->End(); std::isfinite(end)) sequence->Length = std::max(sequence->Length, end);
}

TweenSequence TweenSequence::Append(Tween tween) const {
    if (auto* state = State(); state && tween) Add(state->LastAppended = state->Length, tween);
    return *this;
}

TweenSequence TweenSequence::Join(Tween tween) const {
    if (auto* state = State()) Add(state->LastAppended, tween);
    return *this;
}

TweenSequence TweenSequence::Insert(float at, Tween tween) const {
    Add(at, tween);
    return *this;
}

TweenSequence TweenSequence::Wait(float seconds) const {
    if (auto* state = State()) state->Length += seconds;
    return *this;
}

TweenSequence TweenSequence::Call(std::function<void()> action) const {
    auto* state = State();
    if (!state) return *this;
    TweenState& call = state->Runner->New(state->Target.Get());
    call.Length = 0;
    return Append(Tween(call).Then(std::move(action)));
}

TweenState& Tweens::New(const TweenTarget& target) { return target.Scene.Tweens().New(target.Lives.Get()); }

Tween Tweens::Start(TweenTarget target, float seconds, std::function<TweenValue()> get,
                    std::function<void(const TweenValue&)> set, TweenValue end) {
    TweenState& state = New(target);
    state.Length = seconds;
    state.Get = std::move(get);
    state.Set = std::move(set);
    state.To = end;
    return Tween(state);
}

TweenSequence Tweens::Sequence(TweenTarget target) { return TweenSequence(New(target)); }

void Tweens::Kill(TweenTarget target) { target.Scene.Tweens().KillAll(target.Lives.Get()); }

Tween Tweens::Move(SceneObject& object, float seconds, Vec3 end) {
    return To(
        object, seconds, [&object] { return object.Position(); },
        [&object](Vec3 position) { object.SetPosition(position); }, end);
}

Tween Tweens::MoveX(SceneObject& object, float seconds, float end) {
    auto set = [&object](float x) { object.SetPosition({x, object.Position().Y, object.Position().Z}); };
    return To(object, seconds, [&object] { return object.Position().X; }, set, end);
}

Tween Tweens::MoveY(SceneObject& object, float seconds, float end) {
    auto set = [&object](float y) { object.SetPosition({object.Position().X, y, object.Position().Z}); };
    return To(object, seconds, [&object] { return object.Position().Y; }, set, end);
}

Tween Tweens::Scale(SceneObject& object, float seconds, float end) {
    return To(
        object, seconds, [&object] { return object.Scale(); }, [&object](Vec3 scale) { object.SetScale(scale); },
        Vec3{end, end, end});
}

Tween Tweens::Turn(SceneObject& object, float seconds, float degrees) {
    return To(
               object, seconds, [&object] { return object.Rotation(); },
               [&object](float rotation) { object.SetRotation(rotation); }, degrees)
        .Relative();
}

}
