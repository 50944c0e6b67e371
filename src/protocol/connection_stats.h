// Traffic of a connection, for the debug display: rates a second over the last ten seconds.
#pragma once

#include "engine/clock.h"

#include <mutex>

namespace tidewake {

// Sums of single seconds in a ring. A second in which nothing is added, not even 0, keeps the sum that stood there
// before.
class TimedStatsBuffer {
public:
    explicit TimedStatsBuffer(int bufferLength, double (*clock)() = Clock::Seconds)
        : _clock(clock)
        , _start(clock())
        , _buffer(size_t(bufferLength)) {}

    void Accumulate(float v);
    float Average() const; // a second, without the current one; not a number during the first
    std::string ToString() const;

private:
    double (*_clock)();
    double _start;
    std::vector<float> _buffer;
    int _previousIndex = -1;
};

// Counts on two threads: what comes in on the network's, the rest on the main thread.
class ConnectionStats {
public:
    void CountUp(size_t packetBytes);
    void CountDown(size_t packetBytes);
    void Tick(); // several times a second, so that quiet seconds count as such
    void Restart();
    std::string ToString() const; // two lines

private:
    struct Buffers {
        TimedStatsBuffer PacketsUp{10}, PacketsDown{10}, BytesUp{10}, BytesDown{10};
    };

    mutable std::mutex _lock;
    Buffers _buffers;
};

}
