// A value that changes over time: a smooth curve through its keys, which never overshoots them.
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
    explicit Curve(std::vector<Key> keys); // the keys must be sorted by time

    // Returns the first value before the first key, the last value after the last key, and 0 if there are no keys.
    float At(float time) const;
    std::span<const Key> Keys() const { return _keys; }

private:
    std::vector<Key> _keys;
    std::vector<float> _slopes; // of the curve at each key
};

}
