// Loops and waits on the game's clocks.
#pragma once

#include "engine/component.h"

namespace tidewake {

struct Metronome {
    // Calls back at once, then so many times a second of real time: each wait is shortened by the callback's own length
    // and by what the last wait took too long. Lost ticks are not caught up. Start it on the component that it serves.
    static Task PreciseLoopCR(int ticksPerSecond, std::function<void()> callback);
};

enum class TimeMode : uint8_t { RealTime, GameTime };

// A span of time that animations ask how far it has come.
class Duration {
public:
    Duration(const Scene& scene, float delay, TimeMode timeMode);
    double GetTime() const;
    float Value01() const; // 0 for a span of no length
    bool IsDone() const;   // not in the moment of its end, but after it

private:
    const Scene& _scene;
    TimeMode _timeMode;
    double _timeStart, _timeEnd;
};

struct ComponentExtension {
    // Component::After, but the wait may be cut short; the action runs all the same.
    static TaskHandle After(Component& component, TimeMode timeMode, float wait, std::function<void()> f,
                            std::function<bool()> shouldSkip);
};

// Runs an action again after a random wait that grows with each try.
class ExponentialBackoffRetry : public Component {
public:
    ExponentialBackoffRetry& Setup(float defaultWait);
    void Retry(std::function<void()> retry); // ignored while one waits
    void Reset();

private:
    Task RetryCR(std::function<void()> retry);

    TaskHandle _retry;
    float _retryWait = 1; // seconds
    int _nbRetries = 0;
};

}
