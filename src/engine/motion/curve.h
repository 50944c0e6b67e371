// A value drawn over time: smooth between its keys, and never beyond two neighbours.
#pragma once

#include "engine/standard.h"

namespace tidewake {

class Curve {
public:
    struct Key {
        float Time = 0, Value = 0;

        template<class Visitor> void Fields(Visitor& field) {
            field("Time", Time);
            field("Value", Value);
        }
    };

    Curve() = default;
    Curve(float constant) : Curve({{0, constant}}) {}
    Curve(std::initializer_list<Key> keys) : Curve(std::vector<Key>(keys)) {}
    explicit Curve(std::vector<Key> keys); // in the order of their times

    // Before the first key its value holds, after the last one that one's; 0 without keys.
    float At(float time) const;
    std::span<const Key> Keys() const { return _keys; }

private:
    std::vector<Key> _keys;
    std::vector<float> _slopes; // of the curve at each key
};

}
