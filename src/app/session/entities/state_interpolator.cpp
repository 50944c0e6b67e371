#include "app/session/entities/state_interpolator.h"

#include "engine/scene_object.h"

namespace tidewake {

namespace {

// Interpolates between two angles in degrees, the shorter way round.
float BlendAngles(float from, float to, float share) {
    float turn = std::remainder(to - from, 360.f);
    return from + (turn == -180 ? 180 : turn) * share;
}

EntityState Blend(const EntityState& from, const EntityState& to, float share) {
    EntityState state = from;
    state.Position = Lerp(from.Position, to.Position, share);
    state.Rotation = BlendAngles(from.Rotation, to.Rotation, share);
    return state;
}

}

const EntityState* SequencedStateBuffer::GetState(uint16_t sequence) const {
    const Slot& slot = _slots[sequence % SIZE];
    return slot.Sequence == sequence && slot.State ? &*slot.State : nullptr;
}

double SequencedStateBuffer::GetTime(uint16_t sequence) const {
    const Slot& slot = _slots[sequence % SIZE];
    return slot.Sequence == sequence ? slot.Time : -1;
}

void SequencedStateBuffer::Clear() { _slots.fill({0, -1, {}}); }

void SequencedStateBuffer::Insert(const EntityState& state, double now) {
    if (_insert) {
        // Interpolate the states that are missing since the last one. If many are missing, only the latest of them fit
        // into the buffer. If a state arrives out of order, "gap" wraps around to a very large number, and nearly equal
        // copies of that state fill the buffer.
        uint16_t last = *_insert, gap = uint16_t(state.Sequence - last);
        const EntityState* known = GetState(last);
        std::optional<EntityState> from = known ? std::optional(*known) : std::nullopt;
        double time = GetTime(last);
        for (int i = std::max(1, gap - (SIZE - 1)); i < gap; ++i) {
            auto sequence = uint16_t(last + i);
            EntityState filled = from ? Blend(*from, state, float(i) / gap) : state;
            filled.Sequence = sequence;
            Set(sequence, filled, time + STEP * i);
        }
    }
    double before = GetTime(uint16_t(state.Sequence - 1)), expected = before + STEP;
    bool onTime = before >= 0 && expected <= now && now - expected <= LATEST;
    Set(state.Sequence, state, onTime ? expected : now);
    _insert = state.Sequence;
    // If several states arrive at once, only the last one is current. Move the times of the earlier ones back, so that
    // they are at least one STEP apart.
    for (uint16_t i = 1; i < SIZE; ++i) {
        auto earlier = uint16_t(state.Sequence - i);
        double latest = now - STEP * i;
        if (GetTime(earlier) <= latest) break;
        _slots[earlier % SIZE].Time = latest;
    }
}

void StateInterpolator::Receive(EntityState state, double now) {
    if (std::exchange(_isNewSender, false)) _shift = uint16_t(_lastSequence + 1 - state.Sequence);
    _lastSequence = state.Sequence = uint16_t(state.Sequence + _shift);
    _buffer.Insert(state, now);
}

void StateInterpolator::StartFrom(const EntityState& state, double now) {
    _buffer.Clear();
    ChangeSender();
    Receive(state, now - FRAME_OFFSET);
    ChangeSender();
    _behindAt = 0;
}

std::optional<EntityState> StateInterpolator::At(double now) const {
    double shown = now - FRAME_OFFSET;
    uint16_t sequence = _lastSequence;
    while (_buffer.GetTime(sequence) > shown) --sequence;
    auto next = uint16_t(sequence + 1);

    double from = _buffer.GetTime(sequence), to = _buffer.GetTime(next);
    if (to < 0) to = from + 0.1;
    float share = to == from ? 0 : float(std::clamp((shown - from) / (to - from), 0., 1.));

    const EntityState *first = _buffer.GetState(sequence), *second = _buffer.GetState(next);
    EntityState state;
    if (first && second) {
        state = Blend(*first, *second, share);
    } else if (first) {
        state = *first;
        // The next state is missing, so the entity continues at its last speed.
        if (const EntityState* before = _buffer.GetState(uint16_t(sequence - 1)))
            state.Position += (first->Position - before->Position) * share;
    } else if (second) {
        state = *second;
    } else {
        return {};
    }
    return state;
}

void StateInterpolator::GlideFrom(const SceneObject& object, double now) {
    std::optional<EntityState> state = At(now);
    if (!state) return;
    _behind = object.Position().XY() - state->Position;
    // Spawn messages contain no rotation, so the first state sets it at once.
    _turnBehind = std::exchange(_isPlaced, true) ? std::remainder(object.Rotation() - state->Rotation, 360.f) : 0;
    _behindAt = now;
}

void StateInterpolator::Apply(SceneObject& object, double now) const {
    constexpr double GLIDE = 0.1; // seconds in which the remaining distance shrinks to about a third
    std::optional<EntityState> state = At(now);
    if (!state) return;
    auto left = float(std::exp((_behindAt - now) / GLIDE));
    Vec2 position = state->Position + _behind * left;
    if (_mode == StateInterpolatorMode::All) {
        object.SetRotation(state->Rotation + _turnBehind * left);
        object.SetPosition(position);
    } else {
        object.SetPosition({position.X, object.Position().Y});
    }
}

}
