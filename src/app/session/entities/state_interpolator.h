// Smoothly moves an entity that this client doesn't simulate, using the states that its owner sends up to ten times per
// second.
#pragma once

#include "model/wire_records.h"

namespace tidewake {

class SceneObject;

// The last 8 states by sequence number, each with the time at which the entity was in this state. Missing states are
// interpolated. If several states arrive at once, as after a pause of the connection, their times are set 0.1 seconds
// apart.
class SequencedStateBuffer {
public:
    void Insert(const EntityState& state, double now); // now: seconds of real time
    const EntityState* GetState(uint16_t sequence) const;
    double GetTime(uint16_t sequence) const; // -1 if that state is missing
    void Clear();

private:
    static constexpr uint16_t SIZE = 8;
    // Seconds between two states, and seconds by which a state may be late and still count as on time
    static constexpr double STEP = 0.1, LATEST = 0.2;

    struct Slot {
        uint16_t Sequence = 0;
        double Time = 0;
        std::optional<EntityState> State;
    };
    void Set(uint16_t sequence, std::optional<EntityState> state, double time) {
        _slots[sequence % SIZE] = {sequence, time, state};
    }

    std::array<Slot, SIZE> _slots;
    std::optional<uint16_t> _insert; // sequence number of the last inserted state
};

enum class StateInterpolatorMode : uint8_t { All, PositionXOnly };

class StateInterpolator {
public:
    explicit StateInterpolator(StateInterpolatorMode mode = StateInterpolatorMode::All) : _mode(mode) {}

    void Receive(EntityState state, double now);
    void ChangeSender() { _isNewSender = true; }          // call for a new owner: its sequence numbers start anywhere
    void StartFrom(const EntityState& state, double now); // call when this client stops simulating the entity
    // Call this after Receive, so that the object moves smoothly from its current place to the new path, and doesn't
    // jump.
    void GlideFrom(const SceneObject& object, double now);
    void Apply(SceneObject& object, double now) const; // moves the object to where it was FRAME_OFFSET ago

    static constexpr double FRAME_OFFSET = 0.3; // how far behind real time the entity is shown, in seconds

private:
    std::optional<EntityState> At(double now) const;

    SequencedStateBuffer _buffer;
    StateInterpolatorMode _mode;
    // _shift is added to the sequence numbers of a new sender, so that they continue those of the previous sender.
    uint16_t _lastSequence = 0, _shift = 0;
    bool _isNewSender = false, _isPlaced = false;
    Vec2 _behind; // the object's position minus the interpolated one, at the time _behindAt
    float _turnBehind = 0;
    double _behindAt = 0;
};

}
