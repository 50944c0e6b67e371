// Shows an entity that somebody else simulates: smoothly, from the states its owner sends ten times a second.
#pragma once

#include "model/wire_records.h"

namespace tidewake {

class SceneObject;

// The last 8 states by their sequence number, each with the moment it belongs to. What went missing is filled in, and
// what comes all at once, as after a silence, is spread over the time that it tells of.
class SequencedStateBuffer {
public:
    void Insert(const EntityState& state, double now); // seconds of real time
    const EntityState* GetState(uint16_t sequence) const;
    double GetTime(uint16_t sequence) const; // -1 when that state is not there
    void Clear();

private:
    static constexpr uint16_t SIZE = 8;
    static constexpr double STEP = 0.1, LATEST = 0.2; // seconds between states, and that one may lag behind its place

    struct Slot {
        uint16_t Sequence = 0;
        double Time = 0;
        std::optional<EntityState> State;
    };
    void Set(uint16_t sequence, std::optional<EntityState> state, double time) {
        _slots[sequence % SIZE] = {sequence, time, state};
    }

    std::array<Slot, SIZE> _slots;
    std::optional<uint16_t> _insert; // the last one inserted
};

enum class StateInterpolatorMode : uint8_t { All, PositionXOnly };

class StateInterpolator {
public:
    explicit StateInterpolator(StateInterpolatorMode mode = StateInterpolatorMode::All) : _mode(mode) {}

    void Receive(EntityState state, double now);
    void ChangeSender() { _isNewSender = true; }           // each counts from a number of its own
    void StartFrom(const EntityState& state, double now);  // where this client has moved it, whatever was told before
    void GlideFrom(const SceneObject& object, double now); // after what was received: it does not jump there
    void Apply(SceneObject& object, double now) const;     // places it where it was a moment ago

    static constexpr double FRAME_OFFSET = 0.3; // seconds behind real time

private:
    std::optional<EntityState> At(double now) const;

    SequencedStateBuffer _buffer;
    StateInterpolatorMode _mode;
    uint16_t _lastSequence = 0, _shift = 0; // from the sender's numbers to those here
    bool _isNewSender = false, _isPlaced = false;
    Vec2 _behind; // its states, when the last one came
    float _turnBehind = 0;
    double _behindAt = 0;
};

}
