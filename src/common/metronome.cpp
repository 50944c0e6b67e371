#include "common/metronome.h"

#include "engine/clock.h"
#include "engine/random.h"
#include "engine/scene.h"

namespace tidewake {

// The scene's time doesn't advance during a frame, so the callback is timed with the real clock.
Task Metronome::PreciseLoopCR(int ticksPerSecond, std::function<void()> callback) {
    double bedTime = Clock::Seconds(), expectedSleep = 0;
    while (true) {
        double start = Clock::Seconds(), oversleep = start - bedTime - expectedSleep;
        callback();
        bedTime = Clock::Seconds();
        expectedSleep = std::max(0.0, 1.0 / ticksPerSecond - (bedTime - start) - oversleep);
        co_await NextFrame();
        co_await Until{[end = bedTime + expectedSleep] { return Clock::Seconds() >= end; }};
    }
}

Duration::Duration(const Scene& scene, float delay, TimeMode timeMode)
    : _scene(scene)
    , _timeMode(timeMode)
    , _timeStart(GetTime())
    , _timeEnd(_timeStart + delay) {}

double Duration::GetTime() const { return _timeMode == TimeMode::RealTime ? _scene.Time().Real : _scene.Time().Game; }

float Duration::Value01() const {
    if (_timeEnd == _timeStart) return 0;
    return float(std::clamp((GetTime() - _timeStart) / (_timeEnd - _timeStart), 0.0, 1.0));
}

bool Duration::IsDone() const { return GetTime() > _timeEnd; }

static Task AfterCR(const FrameTime& time, TimeMode timeMode, float wait, std::function<void()> f,
                    std::function<bool()> shouldSkip) {
    const double& now = timeMode == TimeMode::RealTime ? time.Real : time.Game;
    co_await Until{[&now, end = now + wait, &shouldSkip] { return (shouldSkip && shouldSkip()) || now >= end; }};
    if (f) f();
}

TaskHandle ComponentExtension::After(Component& component, TimeMode timeMode, float wait, std::function<void()> f,
                                     std::function<bool()> shouldSkip) {
    return component.Start(AfterCR(component.Scene().Time(), timeMode, wait, std::move(f), std::move(shouldSkip)));
}

ExponentialBackoffRetry& ExponentialBackoffRetry::Setup(float defaultWait) {
    _retryWait = defaultWait;
    return *this;
}

void ExponentialBackoffRetry::Retry(std::function<void()> retry) {
    if (_retry) return;
    _nbRetries = std::min(_nbRetries + 1, 16);
    Start(_retry, RetryCR(std::move(retry)));
}

void ExponentialBackoffRetry::Reset() {
    _nbRetries = 0;
    _retry.Stop();
}

Task ExponentialBackoffRetry::RetryCR(std::function<void()> retry) {
    int k = Random::Global().Int(0, (1 << _nbRetries) - 1);
    co_await RealSeconds(float(k) * _retryWait);
    _retry = {};
    if (retry) retry();
}

}
