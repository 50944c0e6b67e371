// Tweens change a value step by step, in each frame.
//
//     Tweens::Scale(Object(), 0.2f, 1.f).Delay(0.1f).Ease(Ease::OutBack).Then([this] { Shine(); });
//     _fade = Tweens::To(*this, 0.3f, [this] { return Alpha(); }, [this](float alpha) { SetAlpha(alpha); }, 0.f);
//     Tweens::Sequence(*this).Append(…).Wait(0.5f).Call([this] { Leave(); });
//
// The first argument is the target of a tween: a component or a scene object. When it is destroyed, the tween ends
// without any further call. A new tween without a delay sets its first value before the next frame is drawn.
#pragma once

#include "engine/component.h"
#include "engine/motion/ease.h"
#include "engine/scene_object.h"

namespace tidewake {

struct TweenState;

constexpr int FOREVER = 0;

enum class Repeat : uint8_t {
    Restart, // each loop begins at the start value again; sequences always repeat like this
    Yoyo,
    Incremental, // each loop continues where the last one ended
};

// The value that a tween changes, as up to four numbers.
using TweenValue = std::array<double, 4>;
template<class T> TweenValue ToTweenValue(T value);

// Refers to a started tween. All calls do nothing once the tween has ended, was killed or has lost its target. The same
// applies to an empty Tween.
class Tween {
public:
    Tween() = default;

    Tween Delay(float seconds) const;
    Tween Ease(enum Ease ease) const; // OutQuad by default
    Tween Loop(int times = FOREVER, Repeat how = Repeat::Restart) const;
    Tween Relative() const;                            // the end value is relative to the start value
    Tween RealTime() const;                            // continues while the game is paused
    Tween OnStart(std::function<void()> action) const; // called when the delay is over
    Tween Then(std::function<void()> action) const;    // adds an action to call at the end

    bool IsRunning() const;
    explicit operator bool() const { return IsRunning(); }
    void Kill() const;     // stops at the current value, without calling Then's actions
    void Complete() const; // jumps to the end and calls Then's actions, but not those of a sequence's members

protected:
    explicit Tween(TweenState& state);

private:
    friend class Tweens;
    friend class TweenSequence;
    TweenState* State() const; // null if the tween has ended

    TweenState* _state = nullptr;
    uint32_t _generation = 0;
};

// Plays tweens one after another or at the same time. The tweens then belong to the sequence: they run on its time, and
// end with it.
class TweenSequence : public Tween {
public:
    TweenSequence() = default;
    TweenSequence Append(Tween tween) const;           // starts after everything added so far; ignores an empty tween
    TweenSequence Join(Tween tween) const;             // starts together with the last appended tween
    TweenSequence Insert(float at, Tween tween) const; // `at`: seconds after the start of the sequence
    TweenSequence Wait(float seconds) const;
    TweenSequence Call(std::function<void()> action) const;

private:
    friend class Tweens;
    using Tween::Tween;
    void Add(double at, const Tween& tween) const;
};

// The component or scene object to which a tween belongs. When it is destroyed, the tween ends.
struct TweenTarget {
    TweenTarget(const Component& component) : Lives(&component), Scene(component.Scene()) {}
    TweenTarget(const SceneObject& object) : Lives(&object), Scene(object.Scene()) {}
    Weak<const Tracked> Lives;
    class Scene& Scene;
};

class Tweens {
public:
    // Calls apply(float) every frame with the eased progress, from 0 to 1.
    template<class Apply> static Tween Start(TweenTarget target, float seconds, Apply apply) {
        return Start(target, seconds, {}, [apply](const TweenValue& value) { apply(float(value[0])); }, {1});
    }

    // Moves a value to `end`, starting from what get() returns when the delay is over. The value may be a float, int,
    // Vec2, Vec3 or Color.
    template<class Get, class Set, class T> static Tween To(TweenTarget target, float seconds, Get get, Set set, T end);

    template<class Set, class T> static Tween Between(TweenTarget target, float seconds, T start, T end, Set set);

    // These change the object's placement within its parent.
    static Tween Move(SceneObject& object, float seconds, Vec3 end);
    static Tween MoveX(SceneObject& object, float seconds, float end);
    static Tween MoveY(SceneObject& object, float seconds, float end);
    static Tween Scale(SceneObject& object, float seconds, float end);
    static Tween Turn(SceneObject& object, float seconds, float degrees); // relative to the current rotation

    static TweenSequence Sequence(TweenTarget target);
    static void Kill(TweenTarget target); // kills all tweens of this target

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
