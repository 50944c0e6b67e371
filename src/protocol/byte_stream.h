// Reads and writes packets. A packet consists of any number of messages, each as [type][16-bit length, low byte
// first][body], and a final byte 255.
#pragma once

#include "protocol/network_message_type.h"

#include <stdexcept>

namespace tidewake {

// Thrown if a received packet is damaged.
struct ReadError : std::runtime_error {
    using runtime_error::runtime_error;
};

// Reads a received packet from start to end. Reading past the end throws a ReadError.
class ByteReader {
public:
    explicit ByteReader(std::span<const uint8_t> frame) : _left(frame) {}

    uint8_t ReadByte() { return ReadBytes(1)[0]; }
    uint16_t ReadShort() {
        auto bytes = ReadBytes(2);
        return uint16_t(bytes[0] | bytes[1] << 8);
    }
    std::span<const uint8_t> ReadBytes(size_t count) {
        if (count > _left.size()) throw ReadError("The frame ends inside a message");
        auto bytes = _left.first(count);
        _left = _left.subspan(count);
        return bytes;
    }

    // Reads a length and that many bytes, and copies these to memory that is aligned for all numbers. The result is
    // valid until the next call.
    std::span<const uint8_t> ReadBody() {
        auto bytes = ReadBytes(ReadShort());
        if (_body.size() * 8 < bytes.size()) _body.resize((bytes.size() + 7) / 8);
        if (!bytes.empty()) std::memcpy(_body.data(), bytes.data(), bytes.size());
        return {reinterpret_cast<const uint8_t*>(_body.data()), bytes.size()};
    }

private:
    std::span<const uint8_t> _left;
    std::vector<uint64_t> _body;
};

class ByteWriter {
public:
    void WriteByte(uint8_t value) { _bytes.push_back(value); }
    void WriteBytes(std::span<const uint8_t> bytes) { _bytes.insert(_bytes.end(), bytes.begin(), bytes.end()); }
    void WriteMessage(NetworkMessageType type, std::span<const uint8_t> body) { // the body has at most 65535 bytes
        WriteByte(uint8_t(type));
        WriteByte(uint8_t(body.size()));
        WriteByte(uint8_t(body.size() >> 8));
        WriteBytes(body);
    }

    size_t Position() const { return _bytes.size(); }
    std::vector<uint8_t> Take() { return std::move(_bytes); }

private:
    std::vector<uint8_t> _bytes;
};

}
