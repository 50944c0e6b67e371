// Values that move by themselves, a step each frame.
//
//     Tweens::Scale(Object(), 0.2f, 1.f).Delay(0.1f).Ease(Ease::OutBack).Then([this] { Shine(); });
//     _fade = Tweens::To(*this, 0.3f, [this] { return Alpha(); }, [this](float alpha) { SetAlpha(alpha); }, 0.f);
//     Tweens::Sequence(*this).Append(…).Wait(0.5f).Call([this] { Leave(); });
//
// A tween dies with its target, the component or scene object it was started for, without another call. Started any
// time before drawing, it shows its first value in the same frame.
#pragma once

#include "engine/component.h"
#include "engine/motion/ease.h"
#include "engine/scene_object.h"

namespace tidewake {

struct TweenState;

constexpr int FOREVER = 0;

enum class Repeat : uint8_t {
    Restart, // the only way for a sequence
    Yoyo,
    Incremental, // each loop goes on where the last one ended
};

// Up to four numbers, as a tween moves them.
using TweenValue = std::array<double, 4>;
template<class T> TweenValue ToTweenValue(T value);

// Names a started tween. One that has ended, been killed or lost its target does nothing any more; so does an empty
// one.
class Tween {
public:
    Tween() = default;

    Tween Delay(float seconds) const;
    Tween Ease(enum Ease ease) const; // OutQuad unless set
    Tween Loop(int times = FOREVER, Repeat how = Repeat::Restart) const;
    Tween Relative() const;                            // its end counts from its start
    Tween RealTime() const;                            // goes on while the game is paused
    Tween OnStart(std::function<void()> action) const; // when its delay is over
    Tween Then(std::function<void()> action) const;    // at its end; several are called in order

    bool IsRunning() const;
    explicit operator bool() const { return IsRunning(); }
    void Kill() const;     // stops where it is, without a call
    void Complete() const; // jumps to its last value and calls Then; calls that lie on the way are left out

protected:
    explicit Tween(TweenState& state);

private:
    friend class Tweens;
    friend class TweenSequence;
    TweenState* State() const; // none when it is over

    TweenState* _state = nullptr;
    uint32_t _generation = 0;
};

// Plays tweens one after another or side by side. It takes them over: they run on its time, and end with it.
class TweenSequence : public Tween {
public:
    TweenSequence() = default;
    TweenSequence Append(Tween tween) const;           // after everything so far; an empty tween is ignored
    TweenSequence Join(Tween tween) const;             // with the last one appended
    TweenSequence Insert(float at, Tween tween) const; // seconds from the start
    TweenSequence Wait(float seconds) const;
    TweenSequence Call(std::function<void()> action) const;

private:
    friend class Tweens;
    using Tween::Tween;
    void Add(double at, const Tween& tween) const;
};

// What a tween is started for.
struct TweenTarget {
    TweenTarget(const Component& component) : Lives(&component), Scene(component.Scene()) {}
    TweenTarget(const SceneObject& object) : Lives(&object), Scene(object.Scene()) {}
    Weak<const Tracked> Lives;
    class Scene& Scene;
};

class Tweens {
public:
    // apply(float) gets the progress, eased from 0 to 1.
    template<class Apply> static Tween Start(TweenTarget target, float seconds, Apply apply) {
        return Start(target, seconds, {}, [apply](const TweenValue& value) { apply(float(value[0])); }, {1});
    }

    // From what get() gives when the delay is over. The value is a float, int, Vec2, Vec3 or Color.
    template<class Get, class Set, class T> static Tween To(TweenTarget target, float seconds, Get get, Set set, T end);

    template<class Set, class T> static Tween Between(TweenTarget target, float seconds, T start, T end, Set set);

    // Placement within the parent
    static Tween Move(SceneObject& object, float seconds, Vec3 end);
    static Tween MoveX(SceneObject& object, float seconds, float end);
    static Tween MoveY(SceneObject& object, float seconds, float end);
    static Tween Scale(SceneObject& object, float seconds, float end);
    static Tween Turn(SceneObject& object, float seconds, float degrees); // from where it is

    static TweenSequence Sequence(TweenTarget target);
    static void Kill(TweenTarget target); // all that was started for it

private:
    static TweenState& New(const TweenTarget& target);
    static Tween Start(TweenTarget target, float seconds, std::function<TweenValue()> get,
                       std::function<void(const TweenValue&)> set, TweenValue end);
};

template<class T> TweenValue ToTweenValue(T value) {
    if constexpr (std::is_arithmetic_v<T>)
        return {double(value)};
    else if constexpr (std::is_same_v<T, Vec2>)
        return {value.X, value.Y};
    else if constexpr (std::is_same_v<T, Vec3>)
        return {value.X, value.Y, value.Z};
    else
        return {value.R, value.G, value.B, value.A};
}

template<class T> T FromTweenValue(const TweenValue& value) {
    if constexpr (std::is_integral_v<T>)
        return T(std::nearbyint(value[0]));
    else if constexpr (std::is_floating_point_v<T>)
        return T(value[0]);
    else if constexpr (std::is_same_v<T, Vec2>)
        return {float(value[0]), float(value[1])};
    else if constexpr (std::is_same_v<T, Vec3>)
        return {float(value[0]), float(value[1]), float(value[2])};
    else
        return {float(value[0]), float(value[1]), float(value[2]), float(value[3])};
}

template<class Get, class Set, class T> Tween Tweens::To(TweenTarget target, float seconds, Get get, Set set, T end) {
    return Start(
        target, seconds, [get] { return ToTweenValue<T>(get()); },
        [set](const TweenValue& value) { set(FromTweenValue<T>(value)); }, ToTweenValue(end));
}

template<class Set, class T> Tween Tweens::Between(TweenTarget target, float seconds, T start, T end, Set set) {
    return To(target, seconds, [start] { return start; }, set, end);
}

}
