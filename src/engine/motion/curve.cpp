#include "engine/motion/curve.h"

namespace tidewake {

// The slope is 0 at the ends, peaks and valleys. Elsewhere it is the harmonic mean of the slopes on both sides, so that
// the curve doesn't overshoot its keys.
Curve::Curve(std::vector<Key> keys) : _keys(std::move(keys)), _slopes(_keys.size()) {
    auto rise = [&](size_t i) {
        float time = _keys[i + 1].Time - _keys[i].Time;
        return time > 0 ? (_keys[i + 1].Value - _keys[i].Value) / time : 0;
    };
    for (size_t i = 1; i + 1 < _keys.size(); ++i) {
        float before = rise(i - 1), after = rise(i);
        _slopes[i] = before * after > 0 ? 2 * before * after / (before + after) : 0;
    }
}

float Curve::At(float time) const {
    if (_keys.empty()) return 0;
    if (time <= _keys.front().Time) return _keys.front().Value;
    if (time >= _keys.back().Time) return _keys.back().Value;
    size_t next = 1;
    while (_keys[next].Time <= time) ++next;
    const Key &a = _keys[next - 1], &b = _keys[next];
    float length = b.Time - a.Time, t = (time - a.Time) / length, left = 1 - t;
    return a.Value * (1 + 2 * t) * left * left + b.Value * (3 - 2 * t) * t * t +
           length * t * left * (_slopes[next - 1] * left - _slopes[next] * t);
}

}
