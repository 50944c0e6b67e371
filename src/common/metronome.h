// Repeated, delayed and retried actions.
#pragma once

#include "engine/component.h"

namespace tidewake {

struct Metronome {
    // Calls back at once, and then ticksPerSecond times per second of real time. To keep this rate, each wait is
    // shortened by the time that the callback took, and by the time that the previous wait took too long. Missed ticks
    // are not made up for. Start this task on the component that the callback uses, so that the task ends with that
    // component.
    static Task PreciseLoopCR(int ticksPerSecond, std::function<void()> callback);
};

enum class TimeMode : uint8_t { RealTime, GameTime };

// A span of time, for animations that need to know how much of it has passed.
class Duration {
public:
    Duration(const Scene& scene, float delay, TimeMode timeMode);
    double GetTime() const;
    float Value01() const; // share of the duration that has passed, from 0 to 1; 0 if the duration is 0
    bool IsDone() const;   // true after the end, but still false at exactly the end

private:
    const Scene& _scene;
    TimeMode _timeMode;
    double _timeStart, _timeEnd;
};

struct ComponentExtension {
    // Like Component::After, but the action runs early if shouldSkip returns true.
    static TaskHandle After(Component& component, TimeMode timeMode, float wait, std::function<void()> f,
                            std::function<bool()> shouldSkip);
};

// Retries an action after a random wait. The longest possible wait grows with each try.
class ExponentialBackoffRetry : public Component {
public:
    ExponentialBackoffRetry& Setup(float defaultWait);
    void Retry(std::function<void()> retry); // ignored while another retry is pending
    void Reset();

private:
    Task RetryCR(std::function<void()> retry);

    TaskHandle _retry;
    float _retryWait = 1; // seconds
    int _nbRetries = 0;
};

}
