// Traffic of a connection, for the debug display: averages per second over the last nine complete seconds.
#pragma once

#include "engine/clock.h"

#include <mutex>

namespace tidewake {

// A ring buffer with one sum for each second. Call Accumulate at least once per second, even with 0. Otherwise, the
// entry for that second still holds an older sum.
class TimedStatsBuffer {
public:
    explicit TimedStatsBuffer(int bufferLength, double (*clock)() = Clock::Seconds)
        : _clock(clock)
        , _start(clock())
        , _buffer(size_t(bufferLength)) {}

    void Accumulate(float v);
    float Average() const; // average per second, without the current second; NaN during the first second
    std::string ToString() const;

private:
    double (*_clock)();
    double _start;
    std::vector<float> _buffer;
    int _previousIndex = -1;
};

// Used by two threads: the network thread counts incoming packets, the main thread does everything else.
class ConnectionStats {
public:
    void CountUp(size_t packetBytes);
    void CountDown(size_t packetBytes);
    // Call several times per second, even without traffic. Otherwise, the entry for a second without traffic still
    // holds the sum from ten seconds earlier.
    void Tick();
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
