#include "protocol/connection_stats.h"

#include "common/text_format.h"

namespace tidewake {

void TimedStatsBuffer::Accumulate(float v) {
    int index = int(int64_t(_clock() - _start) % int64_t(_buffer.size()));
    if (index != _previousIndex) _buffer[size_t(index)] = 0;
    _previousIndex = index;
    _buffer[size_t(index)] += v;
}

float TimedStatsBuffer::Average() const {
    double seconds = _clock() - _start;
    size_t count = std::min(size_t(std::ceil(seconds)), _buffer.size());
    size_t current = size_t(seconds) % _buffer.size();
    float sum = 0;
    for (size_t i = 0; i < count; ++i)
        if (i != current) sum += _buffer[i];
    return sum / (float(count) - 1);
}

std::string TimedStatsBuffer::ToString() const {
    std::string text;
    for (float value : _buffer) text += (text.empty() ? "" : " - ") + TextArg(value).Format("");
    return text;
}

void ConnectionStats::CountUp(size_t packetBytes) {
    std::lock_guard lock(_lock);
    _buffers.PacketsUp.Accumulate(1);
    _buffers.BytesUp.Accumulate(float(packetBytes));
}

void ConnectionStats::CountDown(size_t packetBytes) {
    std::lock_guard lock(_lock);
    _buffers.PacketsDown.Accumulate(1);
    _buffers.BytesDown.Accumulate(float(packetBytes));
}

void ConnectionStats::Tick() {
    std::lock_guard lock(_lock);
    for (auto* buffer : {&_buffers.PacketsUp, &_buffers.PacketsDown, &_buffers.BytesUp, &_buffers.BytesDown})
        buffer->Accumulate(0);
}

void ConnectionStats::Restart() {
    std::lock_guard lock(_lock);
    _buffers = Buffers();
}

std::string ConnectionStats::ToString() const {
    std::lock_guard lock(_lock);
    auto line = [](const char* name, const TimedStatsBuffer& packets, const TimedStatsBuffer& bytes) {
        return FormatText("{0} {1:0.0} packets/s, {2:0.0} kb/s", {name, packets.Average(), bytes.Average() / 1024});
    };
    return line("UP", _buffers.PacketsUp, _buffers.BytesUp) + "\n" +
           line("DOWN", _buffers.PacketsDown, _buffers.BytesDown);
}

}
