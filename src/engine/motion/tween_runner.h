// Runs all tweens of one scene. Only the scene and the tweens themselves use it.
#pragma once

#include "engine/motion/tween.h"

namespace tidewake {

class TweenRunner;

struct TweenState {
    // Times, in seconds
    double Time = 0; // since the start, including the delay
    double Delay = 0;
    double Length = 0; // of one loop
    double At = 0;     // start time within its sequence
    int Loops = 1;
    int LoopsDone = 0;
    Repeat How = Repeat::Restart;
    Ease Shape = Ease::OutQuad;

    // Current state
    bool Shown = false;   // true once Advance has been called; ShowNew skips such tweens
    bool Begun = false;   // true once its delay is over
    bool Sampled = false; // true once From is known
    bool Ended = false;
    bool Killed = false;
    bool Relative = false;
    bool RealTime = false;
    TweenState* Sequence = nullptr; // the sequence that it belongs to, or null

    // The change that the tween makes, and the functions that it calls
    Weak<const Tracked> Target;
    TweenValue From{}, To{};
    std::function<TweenValue()> Get;
    std::function<void(const TweenValue&)> Set;
    std::function<void()> OnStart, Then;
    std::vector<TweenState*> Members; // the tweens of a sequence, sorted by At
    double LastAppended = 0;          // start time of the last appended tween and of those that join it

    TweenRunner* Runner = nullptr;
    uint32_t Generation = 0;

    double End() const { return Loops == FOREVER ? INFINITY : Delay + Length * Loops; }
};

class TweenRunner : public Tracked {
public:
    explicit TweenRunner(const FrameTime& time) : _time(time) {}
    ~TweenRunner();

    TweenState& New(const Tracked* target);
    void Step(float gameStep); // once a frame
    void ShowNew();            // before drawing: gives tweens started since Step their first value

    void Advance(TweenState& tween, double seconds);
    void Complete(TweenState& tween);
    static void Kill(TweenState& tween);
    void KillAll(const Tracked* target);

private:
    static void MoveTo(TweenState& tween, double time, bool calls);
    static void Rewind(TweenState& tween);
    static void MoveMembers(TweenState& tween, double time, bool calls);
    void Sweep();

    const FrameTime& _time;
    std::vector<TweenState*> _tweens; // in the order of their start
    int _walks = 0;                   // number of loops that are going through _tweens now
};

}
